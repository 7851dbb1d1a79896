import type { CrossReference, SharedMessage } from '#contract/chat/chat-records.ts';
import type { ChatConversation, ChatMessage } from '../chat-state.ts';
import type { TeamworkTasks } from '../host-page.ts';

/** The unbroken run of positions that this device holds of one conversation; 0 to 0 when it holds none. */
export function heldRange(held: readonly ChatMessage[]): { from: number; to: number } {
  const positions = held.flatMap(({ position }) => position ?? []).toSorted((first, second) => first - second);
  const from = positions[0] ?? 0;
  return { from, to: positions.findLast((position, index) => position === from + index) ?? 0 };
}

/** Adds one fetched page. After a long absence it no longer joins what is held, which then goes, leaving no hole. */
export function withFetched(all: ChatMessage[], page: SharedMessage[]): ChatMessage[] {
  const [first] = page;
  if (!first) return all;
  const isBefore = ({ channel, position = Infinity }: ChatMessage) =>
    channel === first.channel && position < first.position;
  const joins = heldRange(all.filter(isBefore)).to === first.position - 1;
  const kept = joins ? all : all.filter((message) => !isBefore(message));

  // A held copy stays, for its task cards may have been marked done here; one's own unconfirmed copy gives way.
  const confirmed = new Set(kept.filter(({ position }) => position).map(({ id }) => id));
  const added = new Map(page.filter(({ id }) => !confirmed.has(id)).map((message) => [message.id, message]));
  return [...kept.filter(({ id }) => !added.has(id)), ...added.values()];
}

export function deliveryOf({ sending, position }: ChatMessage, { deliveredTo = 0, seenTo = 0 }: ChatConversation) {
  if (sending) return sending === 'pending' ? 'sending' : 'failed';
  if (!position) return undefined;
  if (position <= seenTo) return 'seen';
  return position <= deliveredTo ? 'delivered' : 'sent';
}

export function taskCard({ id, title, status, due, priority }: Omit<CrossReference, 'kind'>): CrossReference {
  return { kind: 'task', id, title: title || `Task ${id}`, status: status || 'todo', due, priority };
}

export function extractXrefs(text: string, tasks: Pick<TeamworkTasks, 'getTask'> | undefined): CrossReference[] {
  return [...text.matchAll(/!task-([a-z0-9-]+)/gi)].map(([, id = '']) => {
    const { title, status } = tasks?.getTask(id) ?? {};
    return taskCard({ id, title, status });
  });
}
