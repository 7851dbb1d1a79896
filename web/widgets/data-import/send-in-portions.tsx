import { signal } from '@preact/signals';
import { together } from '#contract/portions.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { Progress } from '#ui/feedback/progress.tsx';
import { toast } from '#ui/feedback/toast.tsx';

/** Few enough that a server can answer others before the next ones. */
const PORTION = 200;

const underway = signal<{ done: number; total: number } | undefined>(undefined);

/**
 * Sends the rows of an import one portion after the other, and answers as if they had gone together. All belong to the
 * save in which this is called: after a failure, the same save skips the portions that are stored.
 */
export function sendInPortions<Row, Reply extends object>(
  rows: readonly Row[],
  send: (portion: Row[], start: number) => Promise<Result<Reply>>,
  onProgress?: (done: number) => void,
): Promise<Result<Reply>> {
  const total = rows.length;

  async function sendFrom(start: number, before?: Reply): Promise<Result<Reply>> {
    const end = Math.min(start + PORTION, total);
    const sent = await send(rows.slice(start, end), start);
    if (!sent.ok) {
      if (start > 0)
        toast(
          lang(
            `${start} of ${total} are in. Import again to send the rest.`,
            `${start} kati ya ${total} zimeingia. Ingiza tena ili kutuma zilizobaki.`,
          ),
          'warning',
        );
      return sent;
    }
    underway.value = { done: end, total };
    onProgress?.(end);
    const reply = before ? together(before, sent.data) : sent.data;
    return end < total ? sendFrom(end, reply) : succeed(reply);
  }

  underway.value = { done: 0, total };
  return writeInBulk(() => sendFrom(0)).finally(() => (underway.value = undefined));
}

/** How far a long import has come. It shows nothing for a short one. */
export function ImportProgress() {
  if (!underway.value || underway.value.total <= PORTION) return null;
  const { done, total } = underway.value;
  return (
    <div class="is-wide" role="status">
      <Progress label={lang('Importing…', 'Inaingiza…')} value={done} max={total} detail={`${done} / ${total}`} />
    </div>
  );
}
