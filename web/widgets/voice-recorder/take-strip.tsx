/*
 * Draws the row for a recording: a level meter or a spinner, a caption, and whatever the caller
 * nests. Level and words are read from the take's signals, so they update without new props from
 * the parent.
 */
import type { ComponentChildren } from 'preact';
import { Spinner } from '#ui/feedback/spinner.tsx';
import type { Take } from './take.ts';
import './take-strip.css';

const BAR_HEIGHTS = [0.5, 0.8, 1, 0.7, 0.45];

function Meter({ level }: Pick<Take, 'level'>) {
  return (
    <span class="take-meter" style={{ '--level': level.value }} aria-hidden="true">
      {BAR_HEIGHTS.map((height) => (
        <span style={{ '--height': height }} />
      ))}
    </span>
  );
}

interface TakeStripProps {
  /** Absent while the recording is being worked on. */
  take: Take | undefined;
  /** Shown until there are live words. */
  caption: string;
  children?: ComponentChildren;
}

export function TakeStrip({ take, caption, children }: TakeStripProps) {
  // An empty `words` string is falsy, so `||` falls back to `caption`.
  return (
    <div class="take-strip">
      {take ? <Meter level={take.level} /> : <Spinner />}
      <span class="take-caption" role="status">
        {take?.words.value || caption}
      </span>
      {children}
    </div>
  );
}
