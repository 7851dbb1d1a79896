/*
 * Draws an icon in a toned box and hides it from screen readers, so nearby text must carry its
 * meaning.
 */
import type { LucideIcon } from 'lucide-preact';
import type { Tone } from '../theme/tone.ts';
import './icon-box.css';

/** An icon on a tinted square. */
export function IconBox({ icon: Icon, tone = 'accent' }: { icon: LucideIcon; tone?: Tone }) {
  return (
    <span class="icon-box" data-tone={tone}>
      <Icon size={16} aria-hidden="true" />
    </span>
  );
}
