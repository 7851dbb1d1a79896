import { useEffect, useMemo } from 'preact/hooks';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { WhenNear } from '#ui/when-near.tsx';
import { sessionSignal } from '../session/mail-session.ts';
import type { ConversationRow } from './conversations.ts';
import { activeFolder, LIST_PAGE, mailSearch, openMailbox } from './inbox-state.ts';
import { LetterRow } from './letter-row.tsx';

const LOWEST_ROW_PX = { wide: 49, phone: 68 };
const BARS_ABOVE_PX = 100;
const TYPING_PAUSE_MS = 250;

/** How far a view has been drawn. It outlasts the reader, so that closing a letter finds the list as long as it was. */
const drawn = sessionSignal({ view: '', count: 0 });

const rowsOnOneScreen = () =>
  Math.max(1, Math.ceil((innerHeight - BARS_ABOVE_PX) / LOWEST_ROW_PX[isPhoneLayout.peek() ? 'phone' : 'wide']));

function DrawMore({ view, count }: typeof drawn.value) {
  useEffect(() => {
    const delay = drawn.peek().view === view ? 0 : TYPING_PAUSE_MS;
    const timer = setTimeout(() => (drawn.value = { view, count }), delay);
    return () => clearTimeout(timer);
  }, [view, count]);
  return null;
}

/** A search redraws the list at every key, so it begins with a screenful. The rest follows as the person nears it. */
export function LetterRows({ rows }: { rows: ConversationRow[] }) {
  const view = `${openMailbox.value} ${activeFolder.value} ${mailSearch.value}`;
  const screenful = useMemo(rowsOnOneScreen, []);
  const count = drawn.value.view === view ? drawn.value.count : screenful;
  // A key pressed while a whole page of rows is being drawn would have to wait for it.
  const step = mailSearch.value ? screenful : LIST_PAGE;
  // A new search refills the rows that stand, which costs far less than making others. Otherwise a row stays with its letter.
  const slots = useMemo(() => new Map(rows.slice(0, screenful).map(({ uid }, at) => [uid, `slot ${at}`])), [view]);
  return (
    <>
      <ul class="plain-list">
        {rows.slice(0, count).map((row) => (
          <LetterRow key={slots.get(row.uid) ?? row.uid} row={row} />
        ))}
      </ul>
      {rows.length > count && (
        <WhenNear key={count}>
          <DrawMore view={view} count={count + step} />
        </WhenNear>
      )}
    </>
  );
}
