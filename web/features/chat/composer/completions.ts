/*
 * Works out what to offer for a reference that is being typed. `typedReference` cuts it from the
 * text before the caret, and `completionsFor` lets its first character choose the source, then
 * keeps the rows whose label holds the rest. The sources are functions, so people, channels, tags
 * and tasks are read anew at each call.
 */
import { chatSlug } from '#contract/chat/chat-ids.ts';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import type { Option } from '#ui/form/options/options.ts';
import { tags } from '../chat-state.ts';
import { channels } from '../conversations/conversations.ts';
import { tagUses } from '../finding/tags.ts';
import { TW } from '../host-page.ts';
import { taskTerms } from '../messages/task-card.tsx';
import { AI_BOT, lacksSignIn, teammates } from '../people/people.ts';

const MOST_OFFERED = 6;

/** Its `value` replaces what was typed. */
export interface Completion extends Option {
  memberId?: string;
  swatch?: string;
  /** Makes a tag of this name when it is chosen. */
  newTag?: string;
}

function people(): Completion[] {
  const named = [...teammates.value.filter((teammate) => !lacksSignIn(teammate)), AI_BOT].map(({ id, name, role }) => ({
    value: `@${id}`,
    label: name,
    sub: role,
    memberId: id,
  }));
  return [...named, { value: '@everyone', label: '@everyone', sub: lang('The whole conversation', 'Washiriki wote') }];
}

function channelsAndTags(): Completion[] {
  return [
    ...channels.value.map(({ name, topic }) => ({ value: `#${name}`, label: `#${name}`, sub: topic })),
    ...tags.value.map((tag) => ({
      value: `#${tag.name}`,
      label: `#${tag.name}`,
      sub: tagUses(tag),
      swatch: tag.color,
    })),
  ];
}

function tasks(): Completion[] {
  // Without a host page there are no tasks to offer.
  return (TW.value?.listTasks() ?? []).map(({ taskId, id, title, status }) => ({
    value: `!task-${taskId || id}`,
    label: title,
    sub: taskTerms.label(status),
  }));
}

const SOURCES: Partial<Record<string, () => Completion[]>> = { '@': people, '#': channelsAndTags, '!': tasks };

/** The reference that is being typed just before the caret: `@ju`, `#sal`, `!task-`. Empty when there is none. */
export function typedReference(beforeCaret: string): string {
  // The mark must open the text or follow white space, so the address `asha@a` gives nothing. A
  // bare `@` does count and offers the first rows.
  return /(?<=^|\s)[@#!][\p{L}\d-]*$/u.exec(beforeCaret)?.[0] ?? '';
}

export function completionsFor(reference: string): Completion[] {
  // The longer form is tried first: `!task-sal` leaves `sal`, where dropping one character would
  // leave `task-sal`. From `#sal` only the mark goes.
  const wanted = reference.replace(/^(!task-?|.)/, '').toLowerCase();
  const all = SOURCES[reference.charAt(0)]?.() ?? [];
  const matching = all.filter(({ label }) => holdsTyped(label, wanted)).slice(0, MOST_OFFERED);
  const name = chatSlug(wanted);
  const value = `#${name}`;
  // Looks through all rows, not the matching ones, because an existing name may have been cut off
  // by the limit. A channel of that name also rules out a new tag. The new row comes on top of the
  // limit, so there can be seven.
  if (!reference.startsWith('#') || !name || all.some((known) => known.value === value)) return matching;
  return [...matching, { value, label: value, sub: lang('Create tag', 'Unda lebo'), newTag: name }];
}
