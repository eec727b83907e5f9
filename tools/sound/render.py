"""Renders one tune: `render.py NAME` writes music/NAME.ogg (and music/NAME_intro.ogg) and keeps the uncompressed sound for the checks."""
import os, sys, time, json
import numpy as np
import dsp
from check_scores import scores

OUT = dsp.OUT


def main(name):
    t = time.time()
    p = scores()[name]()
    intro, loop = p.render()
    os.makedirs(OUT + '/music', exist_ok=True)
    os.makedirs(dsp.WORK, exist_ok=True)
    for part, x in (('_intro', intro), ('', loop)):
        if x is not None:
            f = '%s/music/%s%s.ogg' % (OUT, name, part)
            for q in (2.3, 1.9, 1.5, 1.1, 0.7):  # at most about 96 kbit/s
                dsp.write_ogg(f, x, q)
                if os.path.getsize(f) * 8 / (x.shape[1] / dsp.SR) < 98000:
                    break
    json.dump(
        {
            'name': name,
            'title': p.title,
            'bpm': round(p.bpm, 2),
            'metre': p.metre,
            'key': p.key,
            'sting': p.sting,
            'bars': p.loop['bars'],
            'intro_bars': p.intro['bars'],
            'sections': p.loop['sections'],
            'levels': p.levels,
            'joint': p.joint,
            'samples': loop.shape[1],
            'intro_samples': 0 if intro is None else intro.shape[1],
        },
        open('%s/%s.json' % (dsp.WORK, name), 'w'),
    )
    print('%-12s %5.1f s of music in %.1f s' % (name, loop.shape[1] / dsp.SR, time.time() - t), flush=True)


if __name__ == '__main__':
    for n in sys.argv[1:]:
        main(n)
