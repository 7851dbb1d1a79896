/*
 * Draws a message box with an icon, optional actions and an optional dismiss button. It keeps no
 * state, so whether it is shown is up to the caller.
 */
import { CircleAlert, CircleCheck, Info, TriangleAlert, X, type LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { IconButton } from '../actions/button.tsx';
import type { Tone } from '../theme/tone.ts';
import './notice.css';

/**
 * Tones without an entry here, such as `info` and `neutral`, get the `Info` icon in `Notice`.
 */
const ICONS: Partial<Record<Tone, LucideIcon>> = { success: CircleCheck, warning: TriangleAlert, danger: CircleAlert };

interface NoticeProps {
  tone?: Tone;
  title?: string;
  icon?: LucideIcon;
  actions?: ComponentChildren;
  /**
   * Brings the dismiss button with it. The notice does not hide itself, so the handler has to make
   * the caller stop drawing it.
   */
  onDismiss?: () => unknown;
  id?: string;
  children?: ComponentChildren;
}

/** A message that stays in the page. A `danger` notice is an alert. */
export function Notice({ tone = 'info', title, icon, actions, onDismiss, id, children }: NoticeProps) {
  const Icon = icon ?? ICONS[tone] ?? Info;
  return (
    <div id={id} class="notice" data-tone={tone} role={tone === 'danger' ? 'alert' : undefined}>
      <Icon class="notice-icon" size={16} aria-hidden="true" />
      <div class="notice-content">
        <div class="notice-text">
          {title && <strong class="notice-title">{title}</strong>}
          {children}
        </div>
        {actions && <div class="notice-actions">{actions}</div>}
      </div>
      {onDismiss && <IconButton icon={X} size="small" label={lang('Dismiss', 'Ondoa')} onClick={onDismiss} />}
    </div>
  );
}
