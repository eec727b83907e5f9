"""Signal tools: loudness (ITU-R BS.1770), equaliser, hall, levelling, limiter, files."""
import os, subprocess, wave
import numpy as np

SR = 44100
ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
OUT = os.environ.get('OUT') or ROOT + '/content/sound'  # music/ and sfx/ go here
WORK = ROOT + '/build/sound'  # what the steps tell each other


def db(x):
    return 10.0 ** (x / 20.0)


def fast_len(n):
    """Next length with only the factors 2, 3 and 5 (quick to transform)."""
    best = 1 << (n - 1).bit_length()
    for a in range(0, 8):
        for b in range(0, 5):
            m = 3**a * 5**b
            if m >= best:
                break
            m <<= max(0, -(-n // m) - 1).bit_length()
            if n <= m < best:
                best = m
    return best


def _biquad(f, b, a):
    z = np.exp(-2j * np.pi * f / SR)
    return (b[0] + b[1] * z + b[2] * z * z) / (a[0] + a[1] * z + a[2] * z * z)


def _k_response(f):
    # high shelf
    g, q, fc = 3.999843853973347, 0.7071752369554196, 1681.974450955533
    k = np.tan(np.pi * fc / SR)
    vh = 10 ** (g / 20)
    vb = vh**0.4996667741545416
    a0 = 1 + k / q + k * k
    h = _biquad(
        f,
        [(vh + vb * k / q + k * k) / a0, 2 * (k * k - vh) / a0, (vh - vb * k / q + k * k) / a0],
        [1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0],
    )
    # high pass
    q, fc = 0.5003270373238773, 38.13547087602444
    k = np.tan(np.pi * fc / SR)
    a0 = 1 + k / q + k * k
    return h * _biquad(f, [1, -2, 1], [1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0])


def k_weight(x):
    x = np.atleast_2d(x)
    n = fast_len(x.shape[1] + 4096)
    f = np.fft.rfftfreq(n, 1 / SR)
    return np.fft.irfft(np.fft.rfft(x, n) * _k_response(f), n)[:, : x.shape[1]]


def _block_power(x, size, hop):
    y = k_weight(x)
    if y.shape[1] < size:
        y = np.pad(y, ((0, 0), (0, size - y.shape[1])))
    c = np.cumsum(np.pad((y * y).sum(0), (1, 0)))
    i = np.arange(0, y.shape[1] - size + 1, hop)
    return (c[i + size] - c[i]) / size + 1e-15


def lufs(x):
    """Integrated loudness with both gates; x is (channels, samples)."""
    p = _block_power(x, int(0.4 * SR), int(0.1 * SR))
    l = -0.691 + 10 * np.log10(p)
    p = p[l > -70]
    if not len(p):
        return -99.0
    gate = -0.691 + 10 * np.log10(p.mean()) - 10
    l = -0.691 + 10 * np.log10(p)
    return float(-0.691 + 10 * np.log10(p[l > gate].mean()))


def loudest(x, seconds=0.2):
    """Loudest stretch of a short sound: what the ear compares between effects."""
    p = _block_power(x, int(seconds * SR), int(0.01 * SR))
    return float(-0.691 + 10 * np.log10(p.max()))


def loudness_range(x):
    p = _block_power(x, 3 * SR, SR // 2)
    l = -0.691 + 10 * np.log10(p)
    return float(np.percentile(l, 95) - np.percentile(l, 10))


def eq(x, points):
    """Gentle equaliser; points are (Hz, dB), joined on a logarithmic axis."""
    x = np.atleast_2d(x)
    n = fast_len(x.shape[1] + 8192)
    f = np.maximum(np.fft.rfftfreq(n, 1 / SR), 1)
    fx, gx = zip(*points)
    g = db(np.interp(np.log(f), np.log(fx), gx))
    return np.fft.irfft(np.fft.rfft(x, n) * g, n)[:, : x.shape[1]]


def band(x, lo, hi, slope=12):
    """Keep lo..hi Hz, falling by `slope` dB an octave outside."""
    pts = (
        [(1, -slope * np.log2(lo)), (lo, 0), (hi, 0), (22050, -slope * np.log2(22050 / hi))]
        if lo > 1
        else [(1, 0), (hi, 0), (22050, -slope * np.log2(22050 / hi))]
    )
    return eq(x, pts)


def hall(seconds=1.3, seed=7):
    """Impulse response of a small wooden dance hall (stereo)."""
    r = np.random.default_rng(seed)
    n = int(seconds * 1.25 * SR)
    t = np.arange(n) / SR
    out = np.zeros((2, n))
    for lo, hi, life in ((90, 400, 1.0), (400, 1500, 0.95), (1500, 4000, 0.7), (4000, 9000, 0.42)):
        for c in (0, 1):
            out[c] += band(r.standard_normal(n), lo, hi, 24)[0] * 10 ** (-3 * t / (seconds * life))
    out *= np.minimum(t / 0.03, 1)
    for c in (0, 1):  # first walls
        for k, (ms, g) in enumerate(((11, 0.5), (17, 0.42), (23, 0.36), (31, 0.3), (41, 0.22))):
            out[c, int((ms + (c * 2.3 + k * c * 0.7)) * SR / 1000)] += g * 6 * (1 if (k + c) % 2 else -1)
    out[:, : int(0.010 * SR)] = 0
    return out / np.sqrt((out**2).sum() / 2)


def convolve(x, ir):
    n = fast_len(x.shape[1] + ir.shape[1])
    return np.fft.irfft(np.fft.rfft(x, n) * np.fft.rfft(ir, n), n)[:, : x.shape[1]]


def _smooth(g, n):
    k = np.hanning(n + 2)[1:-1]
    k /= k.sum()
    return np.convolve(np.pad(g, (n // 2, n - 1 - n // 2), mode='edge'), k, 'valid')


def level(x, ratio=1.5, over=0.0):
    """Slow gain riding around the mean loudness: keeps the dynamics of the phrases, evens the sections a little."""
    p = _block_power(x, 4410 * 4, 441)
    l = 10 * np.log10(p)
    mean = 10 * np.log10(p[l > l.max() - 25].mean())
    cut = -np.maximum(l - (mean + over), 0) * (1 - 1 / ratio)
    g = _smooth(cut, 41)
    i = np.arange(len(g)) * 441 + 4410 * 2
    return x * db(np.interp(np.arange(x.shape[1]), i, g))


def limit(x, ceiling=-1.5, reach=96):
    """Look-ahead peak limiter without overshoot; reach is its slowness in blocks of 32 samples (96: 70 ms each way, 8: only the stroke itself)."""
    c = db(ceiling)
    blk = 32
    n = -(-x.shape[1] // blk) * blk
    p = np.abs(np.pad(x, ((0, 0), (0, n - x.shape[1])))).max(0).reshape(-1, blk).max(1)
    low = np.minimum(1, c / np.maximum(p, 1e-9))
    left, s = reach, 1
    while left > 0:  # running minimum over +-reach blocks
        s = min(s, left)
        q = np.pad(low, s, mode='edge')
        low = np.minimum(low, np.minimum(q[: -2 * s], q[2 * s :]))
        left -= s
        s *= 2
    g = np.minimum(_smooth(low, reach), 1)
    return np.clip(x * np.interp(np.arange(x.shape[1]), np.arange(len(g)) * blk + blk / 2, g), -c, c)


def fade(x, start=0.002, end=0.02):
    """Short cosine ramps: no click at either end."""
    x = np.array(np.atleast_2d(x), float)
    a, b = max(int(start * SR), 1), max(int(end * SR), 1)
    x[:, :a] *= 0.5 - 0.5 * np.cos(np.pi * np.arange(a) / a)
    x[:, -b:] *= 0.5 + 0.5 * np.cos(np.pi * np.arange(1, b + 1) / b)
    return x


def write_wav(path, x, seed=1):
    x = np.atleast_2d(x)
    r = np.random.default_rng(seed)
    d = (r.random(x.shape) + r.random(x.shape) - 1) * 0.5
    q = np.clip(np.round(x * 32767 + d), -32768, 32767).astype('<i2')
    with wave.open(path, 'wb') as w:
        w.setnchannels(x.shape[0])
        w.setsampwidth(2)
        w.setframerate(SR)
        w.writeframes(q.T.tobytes())


def read_ogg(path):
    w = subprocess.run(['oggdec', '-Q', '-o', '-', path], check=True, capture_output=True).stdout
    return np.frombuffer(w[44 : len(w) - (len(w) - 44) % 4], '<i2').reshape(-1, w[22]).T / 32768.0


def write_ogg(path, x, quality):
    os.makedirs(os.path.dirname(path), exist_ok=True)
    tmp = path[:-4] + '.tmp.wav'
    write_wav(tmp, x)
    subprocess.run(['oggenc', '-Q', '-q', str(quality), '-s', '1', '--discard-comments', '-o', path, tmp], check=True)
    os.remove(tmp)
