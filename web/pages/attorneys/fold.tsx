import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { classNames } from '#ui/class-names.ts';
import { Stack } from '#ui/layout.tsx';
import './fold.css';

interface FoldProps {
  title: string;
  meta?: string | undefined;
  /** Without a frame, for one inside another. */
  plain?: boolean;
  children: ComponentChildren;
}

/** A group that is closed at first, and drawn only while it is open. */
export function Fold({ title, meta, plain, children }: FoldProps) {
  const isOpen = useSignal(false);
  return (
    <details
      class={classNames('fold', plain && 'is-plain')}
      onToggle={(event) => (isOpen.value = event.currentTarget.open)}
    >
      <summary>
        {title} {meta && <span class="muted">· {meta}</span>}
      </summary>
      {isOpen.value && <Stack>{children}</Stack>}
    </details>
  );
}
