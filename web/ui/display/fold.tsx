import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { classNames } from '../class-names.ts';
import { Stack } from '../screen/layout.tsx';
import './fold.css';

interface FoldProps {
  title: string;
  meta?: string | undefined;
  /** Without a frame, for one inside another. */
  plain?: boolean;
  startsOpen?: boolean;
  children: ComponentChildren;
}

/** A group that can be closed, and is drawn only while it is open. */
export function Fold({ title, meta, plain, startsOpen = false, children }: FoldProps) {
  const isOpen = useSignal(startsOpen);
  return (
    <details
      class={classNames('fold', plain && 'is-plain')}
      open={isOpen.value}
      onToggle={(event) => (isOpen.value = event.currentTarget.open)}
    >
      <summary>
        {title} {meta && <span class="muted">· {meta}</span>}
      </summary>
      {isOpen.value && <Stack>{children}</Stack>}
    </details>
  );
}
