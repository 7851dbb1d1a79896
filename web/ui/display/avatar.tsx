import { useState } from 'preact/hooks';
import type { Tone } from '../theme/tone.ts';
import './avatar.css';

const TONES: Tone[] = ['info', 'success', 'warning', 'highlight', 'danger'];

export function initials(name = ''): string {
  const letters = name.match(/(?<=^|\s)[\p{L}\p{N}]/gu) ?? ['?'];
  return letters.slice(0, 2).join('').toUpperCase();
}

/** The same name always gets the same colour. */
function toneOf(name: string): Tone | undefined {
  const sum = new TextEncoder().encode(name).reduce((total, byte) => total + byte, 0);
  return TONES[sum % TONES.length];
}

interface AvatarProps {
  name: string;
  /** In place of the name's initials. */
  letters?: string;
  /** A photo. The initials are shown without one, or when it fails to load. */
  src?: string | null;
  size?: 'small' | 'medium' | 'large';
}

export function Avatar({ name, letters = initials(name), src, size = 'medium' }: AvatarProps) {
  const [brokenSource, setBrokenSource] = useState<string>();
  return (
    <span class={`avatar avatar-${size}`} data-tone={toneOf(name)} title={name} aria-hidden="true">
      {src && src !== brokenSource ? (
        <img src={src} alt="" loading="lazy" referrerpolicy="no-referrer" onError={() => setBrokenSource(src)} />
      ) : (
        <span class="avatar-initials" data-initials={letters} />
      )}
    </span>
  );
}
