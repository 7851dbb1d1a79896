import type { LucideIcon } from 'lucide-preact';
import { classNames } from '#ui/class-names.ts';
import './icon-tile.css';

interface IconTileProps {
  /** An icon, or an emoji. */
  icon: LucideIcon | string | undefined;
  /** Without a colour the icon is drawn plain, in the colour of its text. */
  accent?: string | undefined;
  size?: 'medium' | 'large';
}

export function IconTile({ icon: Icon, accent, size }: IconTileProps) {
  if (!Icon) return null;
  const tinted = accent !== undefined && typeof Icon !== 'string';
  return (
    <span
      class={classNames('icon-tile', tinted && 'icon-tile-tinted', size && `icon-tile-${size}`)}
      style={tinted ? { '--tile-colour': accent } : undefined}
      aria-hidden="true"
    >
      {typeof Icon === 'string' ? Icon : <Icon />}
    </span>
  );
}
