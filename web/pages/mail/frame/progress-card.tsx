/*
 * Runs a piece of work behind a card that first tells what is going on and then, if the outcome is
 * ok, that it is finished. The card is a Preact root of its own at the end of the body, so it does
 * not depend on what the page draws meanwhile.
 */
import { Check, type LucideIcon } from 'lucide-preact';
import { render } from 'preact';
import { pause } from '#core/time/pause.ts';
import { IconBox } from '#ui/display/icon-box.tsx';
import './progress-card.css';

interface Phase {
  title: string;
  hint: string;
}

/**
 * Without a value the progress bar is indeterminate; 1 fills it, as that is its default maximum.
 */
function Card({ title, hint, icon, isFinished }: Phase & { icon: LucideIcon; isFinished: boolean }) {
  return (
    <div class="card send-pulse-card">
      <IconBox icon={icon} tone={isFinished ? 'success' : 'info'} />
      <strong>{title}</strong>
      <span class="muted">{hint}</span>
      <progress aria-hidden="true" {...(isFinished && { value: 1 })} />
    </div>
  );
}

/** Covers the page with a card while slow work runs, and lingers a moment on its success. */
export async function withProgressCard<Outcome extends { ok: boolean }>(
  { icon, working, finished }: { icon: LucideIcon; working: Phase; finished: Phase },
  work: () => Promise<Outcome>,
): Promise<Outcome> {
  const host = Object.assign(document.createElement('div'), { id: 'sendPulse', className: 'send-pulse' });
  host.setAttribute('role', 'status');
  host.toggleAttribute('data-above-overlays', true);
  document.body.append(host);
  try {
    render(<Card {...working} icon={icon} isFinished={false} />, host);
    const outcome = await work();
    // A failure skips the success card and returns at once. The `finally` takes the card away here
    // too, and also when the work throws.
    if (!outcome.ok) return outcome;
    render(<Card {...finished} icon={Check} isFinished />, host);
    // The caller waits through this pause as well: 900 ms, or 200 with reduced motion.
    await pause(matchMedia('(prefers-reduced-motion: reduce)').matches ? 200 : 900);
    return outcome;
  } finally {
    // Unmounts the tree before its element goes, so that components can clean up.
    render(null, host);
    host.remove();
  }
}
