import { signal } from '@preact/signals';
import { ArrowLeft } from 'lucide-preact';
import type { ComponentChildren, ComponentType } from 'preact';
import { lang } from '#core/language.ts';
import { IconButton } from './button.tsx';
import { classNames } from './class-names.ts';
import './screen.css';

/** Controls that a page puts in the heading of each of its screens, such as a timeframe. */
export const screenTools = signal<ComponentType>();

interface ScreenProps {
  title: string;
  description?: ComponentChildren;
  /** Beside the title, such as the status of the record shown. */
  badge?: ComponentChildren;
  /** Buttons at the right, the primary one last. */
  actions?: ComponentChildren;
  /** Adds a back arrow, for a detail screen. */
  onBack?: () => unknown;
  /** A readable width, for settings and long forms. */
  narrow?: boolean;
  id?: string;
  children?: ComponentChildren;
}

/** A section of a module page: its heading, then its children evenly spaced. The page frame pads it. */
export function Screen({ title, description, badge, actions, onBack, narrow, id, children }: ScreenProps) {
  const Tools = screenTools.value;
  return (
    <section id={id} class={classNames('screen', narrow && 'screen-narrow')}>
      <div class="screen-header">
        <div class="screen-heading">
          <div class="screen-title">
            {onBack && <IconButton icon={ArrowLeft} size="small" label={lang('Back', 'Rudi')} onClick={onBack} />}
            <h1>{title}</h1>
            {badge}
          </div>
          {description && <div class="screen-description">{description}</div>}
        </div>
        {Tools && (
          <div class="screen-actions">
            <Tools />
          </div>
        )}
        {actions && <div class="screen-actions">{actions}</div>}
      </div>
      {children}
    </section>
  );
}
