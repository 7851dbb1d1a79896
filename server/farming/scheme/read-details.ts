/*
 * Reads single fields out of the text details of an action and hands them on as checked values:
 * present text, a number, a day or a listed word. Whatever fails ends in refuseDetail, which
 * refuses the request with status 400 and names the field, so a caller can use the result without
 * checking it again. An empty field passes through figureIn and dayIn as undefined, while
 * requiredDetail and positiveFigureIn refuse it.
 */
import { parseDayFirst } from '#contract/calendar-day.ts';
import { type CheckedDetail, detailNames } from '#contract/farming/detail-names.ts';
import type { Details } from '#contract/farming/scheme.ts';
import { isSameName } from '#contract/name-key.ts';
import { isRequired, type Words } from '#contract/wording.ts';
import { refuse } from '#server/platform/refuse.ts';

const LARGEST_FIGURE = 1e12;

/** Says it of the detail's name. In Swahili its “Sehemu” is what the verb agrees with. */
function refuseAs(key: CheckedDetail, english: string, swahili: string): never {
  const [name, jina] = detailNames(key);
  refuseDetail(key, [`${name} ${english}`, `Sehemu ya “${jina}” ${swahili}`]);
}

export function refuseDetail(field: CheckedDetail, words: Words): never {
  refuse(400, 'invalid_request', words, { field });
}

export const requiredDetail = (details: Details, key: CheckedDetail) =>
  details[key] || refuseDetail(key, isRequired(detailNames(key)));

/** Absent when the field was left empty. */
export function figureIn(details: Details, key: CheckedDetail): number | undefined {
  // This has to come before Number, which reads an empty text as 0. A typed “0” is not empty, so
  // it goes on and is returned as the figure 0.
  if (!details[key]) return undefined;
  const figure = Number(details[key]);
  // Text that is no number becomes NaN, which fails the comparison and is refused here too.
  return figure >= 0 && figure <= LARGEST_FIGURE
    ? figure
    : refuseAs(key, 'must be a number, 0 or more.', 'lazima iwe namba, 0 au zaidi.');
}

/**
 * Both undefined and 0 are falsy, so an empty field and a typed 0 are refused with the same words.
 */
export const positiveFigureIn = (details: Details, key: CheckedDetail) =>
  figureIn(details, key) || refuseAs(key, 'must be above zero.', 'lazima izidi sifuri.');

export function dayIn(details: Details, key: CheckedDetail): string | undefined {
  const day = details[key];
  // The day must come back from parseDayFirst unchanged, so a text that it reads but writes
  // differently is refused as well.
  if (day && parseDayFirst(day) !== day) refuseAs(key, 'is not a real day.', 'si tarehe halisi.');
  return day || undefined;
}

/** The listed word that was typed, in any case. */
export function choiceIn<Choice extends string>(
  details: Details,
  key: CheckedDetail,
  choices: readonly Choice[],
): Choice {
  return (
    choices.find((choice) => isSameName(choice, details[key])) ??
    refuseAs(key, `must be one of: ${choices.join(', ')}.`, `lazima iwe mojawapo ya: ${choices.join(', ')}.`)
  );
}
