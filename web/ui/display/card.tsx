import type { LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { classNames } from '../class-names.ts';
import { ScreenContext } from '../screen/screen-context.ts';
import type { Tone } from '../theme/tone.ts';
import { useUniqueId } from '../use-unique-id.ts';
import { IconBox } from './icon-box.tsx';
import './card.css';

interface CardProps {
  title?: string;
  description?: ComponentChildren;
  icon?: LucideIcon;
  actions?: ComponentChildren;
  footer?: ComponentChildren;
  /** No padding round the body, for a table or a list that runs to the edges. */
  flush?: boolean;
  id?: string;
  class?: string;
  children?: ComponentChildren;
}

/** A panel whose children are evenly spaced. With a title it is a region of that name. */
export function Card({ title, description, icon, actions, footer, flush, id, children, ...props }: CardProps) {
  const titleId = useUniqueId();
  return (
    <section id={id} class={classNames('card', props.class)} aria-labelledby={title ? titleId : undefined}>
      {(title || actions) && (
        <div class="card-header">
          {icon && <IconBox icon={icon} />}
          <div class="card-heading">
            {title && <h2 id={titleId}>{title}</h2>}
            {description && <div class="card-description">{description}</div>}
          </div>
          {actions && <div class="card-actions">{actions}</div>}
        </div>
      )}
      <div class={classNames('card-body', flush && 'card-flush')}>
        <ScreenContext.Provider value={undefined}>{children}</ScreenContext.Provider>
      </div>
      {footer && <div class="card-footer">{footer}</div>}
    </section>
  );
}

interface TileProps {
  title: string;
  description?: ComponentChildren;
  icon?: LucideIcon;
  tone?: Tone;
  badge?: ComponentChildren;
  /** For a tile that is one of several choices. */
  selected?: boolean;
  disabled?: boolean;
  href?: string;
  onClick?: () => unknown;
}

/** A card that is one big button or link: a report to open, a template to choose. */
export function Tile({ title, description, icon, tone, badge, selected, disabled, href, onClick }: TileProps) {
  const content = (
    <>
      {icon && <IconBox icon={icon} tone={tone} />}
      <span class="card-heading">
        <strong>{title}</strong>
        {description && <span class="card-description">{description}</span>}
      </span>
      {badge}
    </>
  );
  return href ? (
    <a class="card card-tile" href={href}>
      {content}
    </a>
  ) : (
    <button
      type="button"
      class="card card-tile"
      aria-pressed={selected}
      disabled={disabled}
      onClick={() => onClick?.()}
    >
      {content}
    </button>
  );
}
