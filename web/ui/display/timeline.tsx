/*
 * Draws entries as an ordered list, in the order in which the caller passes them: nothing is
 * sorted here, and `time` is shown as it is.
 */
import type { LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import type { Tone } from '../theme/tone.ts';
import './timeline.css';

export interface TimelineEntry {
  title: ComponentChildren;
  /** When it happened, already in words. */
  time?: string;
  detail?: ComponentChildren;
  /**
   * Without an icon the mark is still drawn, empty but in its tone, so that each entry has one.
   */
  icon?: LucideIcon;
  tone?: Tone;
}

/**
 * Without a `label` the list has no `aria-label`.
 */
export function Timeline({ label, entries }: { label?: string; entries: readonly TimelineEntry[] }) {
  return (
    <ol class="timeline plain-list" aria-label={label}>
      {entries.map(({ title, time, detail, icon: Icon, tone = 'neutral' }) => (
        <li class="timeline-entry">
          <span class="timeline-mark" data-tone={tone}>
            {Icon && <Icon size={13} aria-hidden="true" />}
          </span>
          <div class="timeline-heading">
            <span class="timeline-title">{title}</span>
            {time && <small class="muted">{time}</small>}
          </div>
          {detail && <div class="timeline-detail">{detail}</div>}
        </li>
      ))}
    </ol>
  );
}
