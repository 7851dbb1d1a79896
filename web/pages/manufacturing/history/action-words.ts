import { ACTION_WORDS } from '#contract/manufacturing/action-words.ts';
import { LOCATION_KEYS, type ManufacturingAction, plainText, subjectOf } from '#contract/manufacturing/action.ts';
import { dotted } from '#core/dotted.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { namedDetails, shownText } from './detail-words.ts';

const LONGEST_SHOWN_VALUE = 30;

/** The label of the record's type says as much. */
const TYPE_KEYS = ['itemType', 'isCombo'];

const actionTypes = vocabulary<string>(ACTION_WORDS);

export function usualTypeLabel(type: string): string {
  if (actionTypes.values.includes(type)) return actionTypes.label(type);
  return type.replace(/^(coffee|crushing)-/, '').replaceAll('-', ' ');
}

/** The first two short details that say more than the subject does. */
export function detailLine(action: Pick<ManufacturingAction, 'actionType' | 'details' | 'summary'>): string {
  const subject = subjectOf(action);
  const telling = namedDetails(action).filter(({ key, value }) => {
    const text = plainText(value);
    return (
      ![...LOCATION_KEYS, ...TYPE_KEYS].includes(key) && text && text !== subject && text.length <= LONGEST_SHOWN_VALUE
    );
  });
  return dotted(...telling.slice(0, 2).map(({ key, label, value }) => `${label}: ${shownText(key, value)}`));
}
