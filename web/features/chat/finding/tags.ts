import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { type Tag, tags } from '../chat-state.ts';

export function addTag(name: string, color: string): void {
  tags.value = [...tags.value, { id: `t-${name}`, name, color, count: 0 }];
}

export function randomTagColour(): string {
  return `#${Math.floor(Math.random() * 2 ** 24)
    .toString(16)
    .padStart(6, '0')}`;
}

/** A tag's name holds nothing that a pattern would read as special. */
export function namesTag(text: string, { name }: Tag): boolean {
  return new RegExp(`#${name}\\b`, 'i').test(text);
}

/** A tag counts once for each message. */
export function bumpTagCounts(text: string): void {
  tags.value = tags.value.map((tag) => (namesTag(text, tag) ? { ...tag, count: tag.count + 1 } : tag));
}

export function tagUses({ count }: Tag): string {
  return lang(`Tag · ${counted(count, 'use')}`, `Lebo · imetumika mara ${count}`);
}
