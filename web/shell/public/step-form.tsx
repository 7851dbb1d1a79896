import type { ComponentChildren } from 'preact';
import { Stack } from '#ui/screen/layout.tsx';

interface StepFormProps {
  id?: string;
  onSubmit: () => unknown;
  children: ComponentChildren;
}

/** One step of a way in. It saves no record, so it has none of `Form`'s save bar, guard or checks. */
export function StepForm({ id, onSubmit, children }: StepFormProps) {
  function submit(event: Event) {
    event.preventDefault();
    onSubmit();
  }

  return (
    <form id={id} noValidate onSubmit={submit}>
      <Stack>{children}</Stack>
    </form>
  );
}
