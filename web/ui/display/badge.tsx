import { X, type LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { WORDS } from '../common-words.ts';
import type { Tone } from '../theme/tone.ts';
import './badge.css';

/** How a status is shown. A module maps each of its statuses to one. */
export interface BadgeLook {
  label: string;
  tone?: Tone;
}

interface BadgeProps {
  tone?: Tone;
  icon?: LucideIcon;
  title?: string;
  /** Adds a small cross, for a tag or a chosen filter. */
  onRemove?: () => unknown;
  children: ComponentChildren;
}

export function Badge({ tone = 'neutral', icon: Icon, title, onRemove, children }: BadgeProps) {
  const name = typeof children === 'string' ? ` ${children}` : '';
  return (
    <span class="badge" data-tone={tone} title={title}>
      {Icon && <Icon size={12} aria-hidden="true" />}
      <span class="truncate">{children}</span>
      {onRemove && (
        <button type="button" class="badge-remove" aria-label={WORDS.remove() + name} onClick={() => onRemove()}>
          <X size={12} aria-hidden="true" />
        </button>
      )}
    </span>
  );
}
