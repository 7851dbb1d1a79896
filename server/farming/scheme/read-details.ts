import { parseDayFirst } from '#contract/calendar-day.ts';
import type { Details } from '#contract/farming/scheme.ts';
import { isSameName } from '#contract/name-key.ts';
import type { Words } from '#contract/wording.ts';
import { refuse } from '#server/platform/refuse.ts';

const LARGEST_FIGURE = 1e12;

export function refuseDetail(field: string, words: Words): never {
  refuse(400, 'invalid_request', words, { field });
}

export const requiredDetail = (details: Details, key: string) =>
  details[key] || refuseDetail(key, [`${key} is required.`, `${key} inahitajika.`]);

/** Absent when the field was left empty. */
export function figureIn(details: Details, key: string): number | undefined {
  if (!details[key]) return undefined;
  const figure = Number(details[key]);
  return figure >= 0 && figure <= LARGEST_FIGURE
    ? figure
    : refuseDetail(key, [`${key} must be a number, 0 or more.`, `${key} lazima iwe namba, 0 au zaidi.`]);
}

export const positiveFigureIn = (details: Details, key: string) =>
  figureIn(details, key) || refuseDetail(key, [`${key} must be above zero.`, `${key} lazima izidi sifuri.`]);

export function dayIn(details: Details, key: string): string | undefined {
  const day = details[key];
  if (day && parseDayFirst(day) !== day) refuseDetail(key, [`${key} is not a real day.`, `${key} si tarehe halisi.`]);
  return day || undefined;
}

/** The listed word that was typed, in any case. */
export function choiceIn<Choice extends string>(details: Details, key: string, choices: readonly Choice[]): Choice {
  return (
    choices.find((choice) => isSameName(choice, details[key])) ??
    refuseDetail(key, [
      `${key} must be one of: ${choices.join(', ')}.`,
      `${key} lazima iwe mojawapo ya: ${choices.join(', ')}.`,
    ])
  );
}
