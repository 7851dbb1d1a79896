import { type ComponentChildren, Fragment } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { addDays, today } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { type MessageLook, MessageRow } from './message-row.tsx';
import { continuesGroup, newDay } from './thread-rules.ts';
import './message-thread.css';

const SLICE = 50;
const NEAR_END_PX = 60;

interface MessageThreadProps<Message> {
  id?: string;
  /** Oldest first. Give the thread the conversation's id as its `key`, so that another one opens at its end. */
  messages: readonly Message[];
  messageKey: (message: Message, index: number) => string;
  /** Called only for the messages that are drawn. */
  describe: (message: Message) => MessageLook;
  empty?: ComponentChildren;
  /** The key of the message above which "New" stands. */
  firstUnread?: string | undefined;
  /** Fetches earlier messages. Given while the server holds more than `messages`. */
  onEarlier?: (() => unknown) | undefined;
  /** After the last message: who is typing, or that an answer is awaited. */
  status?: ComponentChildren;
  /** Takes the free height of a flex column, such as a drawer's body, in place of a fixed one. */
  fill?: boolean;
  /** Every message shows its author, however closely it follows another. */
  ungrouped?: boolean;
}

function dayLabel(day: string): string {
  if (day === today()) return lang('Today', 'Leo');
  return day === addDays(today(), -1) ? lang('Yesterday', 'Jana') : formatCalendarDate(day);
}

/** Follows new messages while the reader is at the end or wrote them, and holds still when earlier ones are added. */
function useThreadScroll(firstKey: string | undefined, lastKey: string | undefined, endsWithOwn: boolean) {
  const box = useRef<HTMLDivElement>(null);
  const drawn = useRef({ firstKey, lastKey });
  // Measured before the new messages are drawn.
  const { scrollHeight: height = 0, scrollTop: top = 0, clientHeight = 0 } = box.current ?? {};

  useLayoutEffect(() => {
    const was = drawn.current;
    drawn.current = { firstKey, lastKey };
    if (!box.current || lastKey === undefined) return;
    const wasAtEnd = was.lastKey === undefined || height - top - clientHeight < NEAR_END_PX;
    const { scrollHeight } = box.current;
    if (wasAtEnd || (endsWithOwn && lastKey !== was.lastKey)) box.current.scrollTop = scrollHeight;
    else if (firstKey !== was.firstKey) box.current.scrollTop = top + scrollHeight - height;
  });

  return box;
}

/** A conversation, day by day. A long one is drawn from its end, a slice at a time. */
export function MessageThread<Message>(props: MessageThreadProps<Message>) {
  const { messages, messageKey, describe, onEarlier } = props;
  const keys = messages.map(messageKey);
  // Counted from a message rather than from the end, so that an arrival takes nothing off the top.
  const anchor = useRef<string>(undefined);
  if (anchor.current === undefined || !keys.includes(anchor.current)) anchor.current = keys.at(-1);
  const [depth, setDepth] = useState(SLICE);
  const start = Math.max(0, keys.indexOf(anchor.current ?? '') + 1 - depth);
  const looks = messages.slice(start).map(describe);
  const box = useThreadScroll(keys[start], keys.at(-1), looks.at(-1)?.own === true);

  async function showEarlier() {
    if (start === 0) await onEarlier?.();
    setDepth((shown) => shown + SLICE);
  }

  return (
    <div
      ref={box}
      id={props.id}
      class={classNames('message-thread', props.fill && 'message-thread-fill')}
      role="log"
      aria-label={lang('Conversation', 'Mazungumzo')}
      tabIndex={0}
    >
      {(start > 0 || onEarlier) && (
        <Button class="message-earlier" size="small" onClick={showEarlier}>
          {lang('Show earlier messages', 'Onyesha jumbe za awali')}
        </Button>
      )}
      {messages.length === 0 && props.empty}
      {looks.map((look, index) => {
        const key = keys[start + index];
        const day = newDay(look, looks[index - 1]);
        const isFirstUnread = key === props.firstUnread;
        return (
          <Fragment key={key}>
            {day && <div class="message-divider">{dayLabel(day)}</div>}
            {isFirstUnread && <div class="message-divider message-divider-new">{lang('New', 'Mpya')}</div>}
            <MessageRow
              look={look}
              grouped={!props.ungrouped && !isFirstUnread && continuesGroup(look, looks[index - 1])}
            />
          </Fragment>
        );
      })}
      {props.status && <div class="muted">{props.status}</div>}
    </div>
  );
}
