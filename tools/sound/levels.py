"""Shows who is heard in each section (dB against all others together)."""
import glob, json, os, sys
import numpy as np
import dsp

OUT = dsp.OUT
for f in sorted(glob.glob(dsp.WORK + '/*.json')):
    m = json.load(open(f))
    if len(sys.argv) > 1 and m['name'] not in sys.argv[1:]:
        continue
    print(m['name'], 'joint %.0f dB' % (m['joint'] or 0))
    for sec, lv in m['levels'].items():
        p = {k: 10 ** (v / 10) for k, v in lv.items()}
        t = sum(p.values())
        print(
            '   %-34s %5.1f  ' % (sec, 10 * np.log10(t)),
            '  '.join('%s %+.0f' % (k, 10 * np.log10(v / max(t - v, 1e-9))) for k, v in sorted(p.items(), key=lambda x: -x[1])),
        )
