/*
 * Waits for a pause in typing, then has each record search fill its list from the server. The rows
 * reach the screen through those lists, so only a failure is kept in state here. The retry button
 * runs the same search again at once.
 */
import type { ReadonlySignal } from '@preact/signals';
import { useEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import type { RecordSearch } from './record-search.ts';

const PAUSE_MS = 220;

interface ServerSearchProps {
  query: ReadonlySignal<string>;
  among: readonly RecordSearch[];
}

/** After a pause in typing, adds what the server finds to the lists. It shows nothing but a failure. */
export function ServerSearch({ query, among }: ServerSearchProps) {
  const text = query.value.trim();
  const [failed, setFailed] = useState<{ text: string; failure: Failure }>();

  async function search() {
    const outcomes = await Promise.all(among.map((records) => records.fill(text)));
    const failure = outcomes.find((outcome) => !outcome.ok);
    // The text is stored with the failure, so that one from an earlier text is not shown for the
    // present one. If no fill failed, this clears it.
    setFailed(failure && { text, failure });
  }

  // Each change of text cancels the waiting timer, but not requests already sent. A change of case
  // alone starts no new search.
  useEffect(() => {
    const timer = text ? setTimeout(search, PAUSE_MS) : undefined;
    return () => clearTimeout(timer);
  }, [text.toLowerCase()]);

  if (failed?.text !== text) return null;
  return (
    <Notice
      tone="danger"
      title={lang(
        'The search failed, so some results may be missing.',
        'Imeshindwa kutafuta, huenda matokeo hayajakamilika.',
      )}
      actions={
        <Button size="small" onClick={search}>
          {WORDS.retry()}
        </Button>
      }
    >
      {failureText(failed.failure)}
    </Notice>
  );
}
