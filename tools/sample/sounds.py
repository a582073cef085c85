"""A music box, a chime, a click and a hum. `sox` packs them."""
import math
import struct
import subprocess

from paint import place

RATE = 22050


def save(name, samples):
    raw = struct.pack('<%dh' % len(samples), *(round(32767 * max(-1, min(sample, 1))) for sample in samples))
    subprocess.run(['sox', '-R', '-t', 's16', '-r', str(RATE), '-c', '1', '-', place('sound/' + name)], input=raw, check=True)


def play(seconds, notes):
    """Notes are (start, semitones above 440 Hz, loudness, seconds of ringing). What rings past the end comes round."""
    samples = [0.0] * int(seconds * RATE)
    for start, pitch, loudness, ringing in notes:
        turn = math.tau * 440 * 2 ** (pitch / 12)
        for index in range(int(ringing * RATE)):
            time = index / RATE
            tone = math.sin(turn * time) + .25 * math.sin(3 * turn * time) * math.exp(-9 * time)
            fade = min(time * 300, 1) * math.exp(-7 * time / ringing)
            samples[(int(start * RATE) + index) % len(samples)] += loudness * tone * fade
    return samples


def make():
    tune = (7, 10, 12, 15, 12, 10, 7, None, 3, 7, 10, 12, 10, None, 5, None,
            7, 10, 12, 17, 15, 12, 10, None, 5, 7, 10, 5, 3, None, None, None)
    bass = -12, -9, -16, -14, -12, -9, -14, -21
    beat = .6
    notes = [(index * beat, pitch, .2, 3) for index, pitch in enumerate(tune) if pitch is not None]
    notes += [((4 * bar + step) * beat, root + up, .14, 6) for bar, root in enumerate(bass)
              for step, up in ((0, 0), (1.5, 7), (2.5, 12))]
    save('night.ogg', play(len(tune) * beat, notes))
    save('catch.ogg', play(1.2, [(index * .07, pitch, .3, .9) for index, pitch in enumerate((15, 19, 22, 27))]))
    save('click.wav', play(.1, [(0, 10, .5, .1)]))
    # Whole numbers of waves, so that it loops without a seam.
    save('hum.wav', [.1 * math.sin(math.tau * 196 * index / RATE) * (1 + .6 * math.sin(math.tau * 24 * index / RATE))
                     for index in range(RATE // 2)])
