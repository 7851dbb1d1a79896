/*
 * Draws a placeholder for content that is absent: an icon, then a title, text and an action, each
 * left out when not given. `LoadFailure` builds on it.
 */
import { Inbox, type LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { classNames } from '../class-names.ts';
import { IconBox } from '../display/icon-box.tsx';
import type { Tone } from '../theme/tone.ts';
import './empty-state.css';

interface EmptyStateProps {
  title?: string;
  icon?: LucideIcon;
  tone?: Tone;
  action?: ComponentChildren;
  /** Less air, for a small card. */
  compact?: boolean;
  children?: ComponentChildren;
}

/**
 * Children that are `false`, as when `LoadFailure` needs no second sentence, leave out their
 * wrapper too.
 */
export function EmptyState({ title, icon = Inbox, tone = 'neutral', action, compact, children }: EmptyStateProps) {
  return (
    <div class={classNames('empty-state', compact && 'empty-state-compact')}>
      <IconBox icon={icon} tone={tone} />
      {title && <strong>{title}</strong>}
      {children && <div class="empty-state-text">{children}</div>}
      {action && <div class="empty-state-action">{action}</div>}
    </div>
  );
}
