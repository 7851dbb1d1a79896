import { CircleCheck } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import './picture-choice.css';

interface PictureChoicesProps {
  label: string;
  /** The least width of a picture, in pixels; 120 unless said. */
  width?: number;
  children: ComponentChildren;
}

/** Lays out what can be chosen by its looks: a design, a theme. */
export function PictureChoices({ label, width = 120, children }: PictureChoicesProps) {
  return (
    <div class="picture-choices" role="group" aria-label={label} style={{ '--picture-width': `${width}px` }}>
      {children}
    </div>
  );
}

interface PictureChoiceProps {
  picture: ComponentChildren;
  name: string;
  description?: ComponentChildren;
  /** Left out where a click opens the choice instead of making it. */
  selected?: boolean;
  badge?: ComponentChildren;
  onClick: () => unknown;
}

export function PictureChoice({ picture, name, description, selected, badge, onClick }: PictureChoiceProps) {
  return (
    <button type="button" class="picture-choice" aria-pressed={selected} onClick={() => onClick()}>
      {picture}
      <span class="picture-choice-name">
        <strong>{name}</strong>
        {selected && <CircleCheck size={15} aria-hidden="true" />}
        {badge}
      </span>
      {description && <small class="muted">{description}</small>}
    </button>
  );
}
