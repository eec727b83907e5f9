"""Measures the finished music files as the player will hear them (decoded)."""
import glob, json, os, sys
import numpy as np
import dsp

OUT = dsp.OUT
BANDS = ((30, 90), (90, 250), (250, 700), (700, 2000), (2000, 5000), (5000, 16000))


def balance(x):
    s = np.zeros(8193)
    m = x.mean(0)
    w = np.hanning(16384)
    for i in range(0, m.size - 16384, 16384 * 2):
        s += np.abs(np.fft.rfft(m[i : i + 16384] * w)) ** 2
    f = np.fft.rfftfreq(16384, 1 / dsp.SR)
    e = np.array([s[(f >= a) & (f < b)].sum() for a, b in BANDS]) + 1e-12
    return 10 * np.log10(e / e.sum())


def seam(a, b):
    """Size of the jump at a joint against the ordinary steps around it (1 = ordinary), and of the change of level in dB."""
    j = np.concatenate([a[:, -2048:], b[:, :2048]], 1)
    d = np.abs(np.diff(j, 2, axis=1)).max(0)
    jump = d[2044:2050].max() / (np.percentile(np.delete(d, range(2040, 2054)), 99) + 1e-6)
    r = lambda x: 10 * np.log10((x**2).mean() + 1e-9)
    return jump, r(b[:, :4410]) - r(a[:, -4410:])


if __name__ == '__main__':
    print('name          len   LUFS  peak   LRA    dc   kB kbit  balance 30-90-250-700-2k-5k-16k          seam loop    seam opening')
    for f in sorted(glob.glob(dsp.WORK + '/*.json')):
        m = json.load(open(f))
        n = m['name']
        if len(sys.argv) > 1 and n not in sys.argv[1:]:
            continue
        p = '%s/music/%s.ogg' % (OUT, n)
        x = dsp.read_ogg(p)
        assert x.shape[1] == m['samples'], (n, x.shape, m['samples'])
        size = os.path.getsize(p)
        line = '%-12s %5.1f %6.1f %5.1f %5.1f %5.4f %4d %4d  %s' % (
            n,
            x.shape[1] / dsp.SR,
            dsp.lufs(x),
            20 * np.log10(np.abs(x).max()),
            dsp.loudness_range(x),
            abs(x.mean(1)).max(),
            size / 1024,
            size * 8 / 1000 / (x.shape[1] / dsp.SR),
            ' '.join('%5.1f' % v for v in balance(x)),
        )
        if not m['sting']:
            line += '   %.2f %+.1f dB' % seam(x, x)
            y = dsp.read_ogg('%s/music/%s_intro.ogg' % (OUT, n))
            assert y.shape[1] == m['intro_samples']
            line += '   %.2f %+.1f dB  intro %.1f s %.1f LUFS' % (seam(y, x) + (y.shape[1] / dsp.SR, dsp.lufs(y)))
        print(line)
