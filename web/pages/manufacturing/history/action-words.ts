import { LOCATION_KEYS, type ManufacturingAction, plainText, subjectOf } from '#contract/manufacturing/action.ts';
import { dotted } from '#core/dotted.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { namedDetails, shownText } from './detail-words.ts';

const LONGEST_SHOWN_VALUE = 30;

/** The label of the record's type says as much. */
const TYPE_KEYS = ['itemType', 'isCombo'];

const actionTypes = vocabulary<string>({
  'production-order': ['Production order', 'Oda ya uzalishaji'],
  'material-issue': ['Material issue', 'Utoaji wa malighafi'],
  'qc-check': ['QC check', 'Ukaguzi wa ubora'],
  'batch-close': ['Batch closed', 'Kundi limefungwa'],
  'log-breakdown': ['Breakdown', 'Hitilafu'],
  'machine-fixed': ['Machine fixed', 'Mashine imerekebishwa'],
  'procurement-need': ['Shortage request', 'Ombi la upungufu'],
  'order-update': ['Order update', 'Sasisho la oda'],
  'scrap-rework': ['Scrap / rework', 'Uharibifu / kurudia'],
  'stock-receive': ['Materials received', 'Malighafi imepokelewa'],
  'expense-record': ['Expense', 'Gharama'],
  'sale-record': ['Sale', 'Mauzo'],
  'menu-item': ['Food item', 'Chakula'],
  'drink-item': ['Drink', 'Kinywaji'],
  'resale-item': ['Resale item', 'Bidhaa ya kuuza'],
  'menu-group': ['Combo', 'Mchanganyiko'],
  'dispatch-confirm': ['Dispatch', 'Usafirishaji'],
  'record-amendment': ['Correction', 'Marekebisho'],
  'crushing-blast': ['Blast', 'Ulipuaji'],
  'crushing-quarry-activity': ['Quarry activity', 'Shughuli ya machimbo'],
  'crushing-run': ['Crusher run', 'Mzunguko wa kusaga'],
  'crushing-mix': ['Mix / blend', 'Mchanganyiko'],
  'crushing-stock-move': ['Stock move', 'Uhamisho wa akiba'],
  'crushing-weighbridge': ['Weighbridge', 'Mzani'],
  'crushing-gate-pass': ['Gate pass', 'Hati ya getini'],
  'crushing-delivery': ['Delivery', 'Usafirishaji'],
  'crushing-equipment-card': ['Equipment card', 'Kadi ya mtambo'],
  'crushing-fuel': ['Fuel', 'Mafuta'],
  'crushing-cost': ['Crushing cost', 'Gharama ya kusaga'],
  'crushing-settings': ['Crushing settings', 'Mipangilio ya kusaga'],
});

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
