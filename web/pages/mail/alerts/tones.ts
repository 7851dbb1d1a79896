const SILENCE = 0.0001;

/** A note is its frequency, start, duration and peak gain. */
const CUES = {
  sent: {
    peak: 0.22,
    end: 0.22,
    notes: [
      [660, 0, 0.07, 0.35],
      [880, 0.08, 0.09, 0.28],
    ],
  },
  incoming: {
    peak: 0.28,
    end: 0.55,
    notes: [
      [659.25, 0, 0.12, 0.4],
      [783.99, 0.14, 0.12, 0.35],
      [987.77, 0.28, 0.18, 0.3],
    ],
  },
} as const;

let audio: AudioContext | undefined;

/** A browser lets sound begin only within a tap or a key press. */
export function primeAudio(): void {
  if (!globalThis.AudioContext) return;
  audio ??= new AudioContext();
  audio.resume().catch(() => {});
}

function swell(context: AudioContext, shape: { start: number; rise: number; peak: number; end: number }): GainNode {
  const stage = context.createGain();
  stage.gain
    .setValueAtTime(SILENCE, shape.start)
    .exponentialRampToValueAtTime(shape.peak, shape.start + shape.rise)
    .exponentialRampToValueAtTime(SILENCE, shape.end);
  return stage;
}

export function playTone(cue: keyof typeof CUES): void {
  primeAudio();
  // Notes given to a context that may not sound yet would all play at the next tap.
  if (!audio || (audio.state !== 'running' && navigator.userActivation?.hasBeenActive === false)) return;
  const now = audio.currentTime;
  const master = swell(audio, { start: now, rise: 0.01, peak: CUES[cue].peak, end: now + CUES[cue].end });
  master.connect(audio.destination);
  for (const [frequency, offset, duration, peak] of CUES[cue].notes) {
    const [start, end] = [now + offset, now + offset + duration];
    const oscillator = new OscillatorNode(audio, { type: 'sine', frequency });
    oscillator.connect(swell(audio, { start, rise: 0.02, peak, end })).connect(master);
    oscillator.start(start);
    oscillator.stop(end + 0.02);
  }
}
