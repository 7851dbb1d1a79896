/*
 * Draws the cards attached to messages and lets the reader complete a task from its card.
 * Completing asks the server first; after success the status is changed on the matching cards in
 * the held messages, and the page's own task list, if there is one, is refreshed. Cards keep no
 * state of their own, so that change to the messages signal is what redraws them.
 */
import { ClipboardList, FileText } from 'lucide-preact';
import type { CrossReference } from '#contract/chat/chat-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Text } from '#ui/display/text.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { chatData } from '../backend/chat-data.ts';
import { messages } from '../chat-state.ts';
import { TW } from '../host-page.ts';

export const taskTerms = vocabulary({
  todo: ['To do', 'Ya kufanya'],
  pending: ['To do', 'Ya kufanya'],
  in_progress: ['In progress', 'Inaendelea', 'info'],
  progress: ['In progress', 'Inaendelea', 'info'],
  review: ['In review', 'Inakaguliwa', 'warning'],
  done: ['Done', 'Imekamilika', 'success'],
  completed: ['Done', 'Imekamilika', 'success'],
});

const priorities = vocabulary({
  urgent: ['Urgent', 'Ya dharura'],
  high: ['High priority', 'Kipaumbele cha juu'],
  medium: ['Medium priority', 'Kipaumbele cha wastani'],
  low: ['Low priority', 'Kipaumbele cha chini'],
});

/**
 * One task may have cards in many messages, so all of them are searched. A message without such a
 * card keeps its object, and a document with the same id is left alone because the kind is
 * compared too.
 */
function completeCards(taskId: string): void {
  const isCard = ({ kind, id }: CrossReference) => kind === 'task' && id === taskId;
  const completed = (card: CrossReference) => (isCard(card) ? { ...card, status: 'completed' } : card);
  messages.value = messages.value.map((message) =>
    message.xrefs?.some(isCard) ? { ...message, xrefs: message.xrefs.map(completed) } : message,
  );
}

async function markTaskDone(taskId: string): Promise<void> {
  // Shown for failures outside 400 to 499, and for those within it that bring no message: a 409
  // with a message shows that message, a 503 shows this text.
  const general = lang('Could not mark task done — check connection', 'Imeshindwa kukamilisha kazi — angalia mtandao');
  const isDone = await runRequest({
    request: () => chatData.call('POST /teamwork/tasks/:taskId/complete', { params: { taskId }, body: undefined }),
    success: lang('Task marked done', 'Kazi imekamilishwa'),
    // A refusal, such as a missing receipt, is no fault of the connection.
    failure: ({ status, data }) => (status >= 400 && status < 500 && data.message) || general,
  });
  // After a failure the cards keep their status, so the button remains for another try.
  if (!isDone) return;
  completeCards(taskId);
  TW.value?.refresh();
}

/**
 * Status stays behind in the rest object so that its cleaned form can take the name. The button
 * that opens the task needs the page's TW, but marking it done goes straight to the server and
 * works without it.
 */
function TaskCard({ card: { id, title, due, priority, ...card } }: { card: CrossReference }) {
  // A card without a status counts as still to do. Only completed and done hide the button, so a
  // status that is not in the vocabulary can still be marked done.
  const status = card.status?.toLowerCase() || 'todo';
  const { label, tone } = taskTerms.look(status);
  // A due value that cannot be formatted as a date is shown as it was written.
  const dueDay = due && (formatCalendarDate(due) || due);
  return (
    <div class="chat-card">
      <strong class="chat-card-title">
        <ClipboardList size={16} aria-hidden="true" />
        {title || lang(`Task #${id}`, `Kazi #${id}`)}
      </strong>
      <Row>
        <Badge tone={tone}>{label}</Badge>
        <Text size="small" tone="neutral">
          {dotted(dueDay && lang(`Due ${dueDay}`, `Mwisho ${dueDay}`), priority && priorities.label(priority))}
        </Text>
      </Row>
      <Row>
        {TW.value && (
          <Button size="small" onClick={() => void TW.value?.openTask(id)}>
            {WORDS.open()}
          </Button>
        )}
        {['completed', 'done'].includes(status) ? (
          <Text tone="success">{lang('✔ Completed', '✔ Imekamilika')}</Text>
        ) : (
          <Button size="small" variant="primary" busyLabel="…" onClick={() => markTaskDone(id)}>
            {lang('Mark done', 'Kamilisha')}
          </Button>
        )}
      </Row>
    </div>
  );
}

/**
 * Any kind other than task is drawn as a document, with a title or its id and no buttons.
 */
export function CrossReferenceCard({ card }: { card: CrossReference }) {
  if (card.kind === 'task') return <TaskCard card={card} />;
  return (
    <div class="chat-card">
      <strong class="chat-card-title">
        <FileText size={16} aria-hidden="true" />
        {card.title || lang(`Doc #${card.id}`, `Hati #${card.id}`)}
      </strong>
      <Text size="small" tone="neutral">
        {lang('Doc', 'Hati')}
      </Text>
    </div>
  );
}
