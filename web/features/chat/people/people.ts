import { computed } from '@preact/signals';
import { normalizeUserId } from '#contract/chat/chat-ids.ts';
import { lang } from '#core/language.ts';
import { memberName } from '#core/session/session-store.ts';
import { areSignInsKnown, type ChatMember, hasBackend, members, presence, selfUserId, signIns } from '../chat-state.ts';

export const AI_BOT: ChatMember = { id: 'u-ai-bot', name: 'Vexla AI', role: 'AI', email: '', presence: 'online' };

/** An employee and their sign-in are one person. Ids are compared only in this form. */
export function personOf(id: string): string {
  const bare = normalizeUserId(id);
  return Object.hasOwn(signIns.value, bare) ? (signIns.value[bare] ?? bare) : bare;
}

export const isSelfId = (id: string) => personOf(id) === selfUserId();

/** The first entry of each person counts. */
const entries = computed(() => {
  const byPerson = Map.groupBy([...members.value, AI_BOT], ({ id }) => personOf(id));
  return new Map([...byPerson].map(([person, [first]]) => [person, first]));
});

export const teammates = computed(() =>
  members.value.filter((member) => !isSelfId(member.id) && entries.value.get(personOf(member.id)) === member),
);

/** An id that nobody knows stands as its own name. */
export function memberById(id: string): ChatMember {
  const reported = presence.value[personOf(id)]?.status;
  if (isSelfId(id)) {
    const you = lang('You', 'Wewe');
    return { id: selfUserId(), name: memberName() || you, role: you, email: '', presence: reported ?? 'online' };
  }
  const entry = entries.value.get(personOf(id)) ?? { id, name: id, role: '', email: '', presence: 'offline' };
  return { ...entry, presence: reported ?? entry.presence };
}

/** Nothing that is written to such an employee can reach them. */
export function lacksSignIn({ id, source }: ChatMember): boolean {
  return hasBackend.value && areSignInsKnown.value && source === 'hr' && personOf(id) === normalizeUserId(id);
}

export function firstNames(ids: string[]): string {
  return ids.map((id) => memberById(id).name.split(' ')[0]).join(', ');
}
