import type { ComponentChildren } from 'preact';
import { classNames } from '../class-names.ts';
import type { Tone } from '../theme/tone.ts';
import './text.css';

interface TextProps {
  /** `neutral` is the muted grey of secondary text. */
  tone?: Tone;
  size?: 'small' | 'large';
  strong?: boolean;
  /** Tabular digits on one line. */
  figure?: boolean;
  /** A paragraph that keeps its line breaks. */
  block?: boolean;
  title?: string;
  children: ComponentChildren;
}

export function Text({ tone, size, strong, figure, block, ...native }: TextProps) {
  const className = classNames(
    'text',
    size && `text-${size}`,
    strong && 'text-strong',
    figure && 'figure',
    block && 'text-block',
  );
  return <span {...native} class={className} data-tone={tone} />;
}
