import type { Signal } from '@preact/signals';
import { Notice } from '#ui/feedback/notice.tsx';

/** The latest word on work of several steps. It stays until the next. */
export interface Status {
  text: string;
  tone?: 'info' | 'success' | 'warning' | 'danger';
}

export function StatusLine({ id, status }: { id: string; status: Signal<Status | undefined> }) {
  const shown = status.value;
  if (!shown) return null;
  return (
    <div role="status">
      <Notice id={id} tone={shown.tone} onDismiss={() => (status.value = undefined)}>
        {shown.text}
      </Notice>
    </div>
  );
}

/** Shows the steps of some work on a status line, and then its outcome. */
export async function reportOn(
  status: Signal<Status | undefined>,
  work: (tell: (text: string) => void) => Promise<Status>,
): Promise<Status> {
  const outcome = await work((text) => (status.value = { text }));
  status.value = outcome;
  return outcome;
}
