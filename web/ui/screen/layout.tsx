import type { ComponentChildren } from 'preact';
import { classNames } from '../class-names.ts';
import './layout.css';

interface BoxProps {
  gap?: 'none' | 'tight' | 'small' | 'medium' | 'large';
  id?: string;
  class?: string;
  children?: ComponentChildren;
}

/** One below the other. */
export function Stack({ gap = 'medium', align, ...box }: BoxProps & { align?: 'start' | 'center' | 'end' }) {
  return <div {...box} class={classNames('stack', box.class)} data-gap={gap} data-align={align} />;
}

interface RowProps extends BoxProps {
  justify?: 'start' | 'center' | 'end' | 'between';
  align?: 'start' | 'center' | 'end' | 'baseline';
  wrap?: boolean;
}

/** Side by side, wrapping when there is no room. */
export function Row({ gap = 'small', justify, align = 'center', wrap = true, ...box }: RowProps) {
  const className = classNames('row', wrap && 'row-wrap', box.class);
  return <div {...box} class={className} data-gap={gap} data-justify={justify} data-align={align} />;
}

interface GridProps extends BoxProps {
  /** At most this many: fewer as the room shrinks. `main-side` is a wide column and a narrow one. */
  columns?: 2 | 3 | 4 | 'main-side';
  align?: 'start';
}

export function Grid({ gap = 'medium', columns = 2, align, ...box }: GridProps) {
  return (
    <div {...box} class={classNames('grid', box.class)} data-gap={gap} data-columns={columns} data-align={align} />
  );
}

/** Filters at the left, `actions` at the right. */
export function Toolbar({ actions, children }: { actions?: ComponentChildren; children?: ComponentChildren }) {
  return (
    <div class="toolbar">
      {children}
      {actions && <div class="toolbar-actions">{actions}</div>}
    </div>
  );
}
