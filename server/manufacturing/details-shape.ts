import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { type Details, isDetails } from '#contract/manufacturing/action.ts';

const MOST_KEYS = 200;
const MOST_ROWS = 500;
/** Room for a picture of 5 MiB in Base64, and the rest. */
const MOST_CHARACTERS = 7_500_000;

function isOfSensibleSize(details: Details): boolean {
  const values = Object.values(details);
  const hasLongList = values.some((value) => Array.isArray(value) && value.length > MOST_ROWS);
  return values.length <= MOST_KEYS && !hasLongList && JSON.stringify(details).length <= MOST_CHARACTERS;
}

export const detailsShape = v.pipe(
  v.custom<Details>(isDetails, inBoth(['The details are not valid.', 'Maelezo si sahihi.'])),
  v.check(isOfSensibleSize, inBoth(['The record is too large.', 'Rekodi ni kubwa mno.'])),
);
