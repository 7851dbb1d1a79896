import type { AuditEntry } from '#contract/microfinance/office-records.ts';
import { formatMoney } from '#core/money.ts';
import { branches } from '#core/session/locations.ts';
import { asWords } from '#features/microfinance/terms.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { groups, products } from '../lending-data.ts';
import { clientName, staffName } from '../names.ts';

const fieldNames = vocabulary({
  status: ['Status', 'Hali'],
  clientId: ['Client', 'Mteja'],
  productId: ['Product', 'Bidhaa'],
  groupId: ['Group', 'Kikundi'],
  branchId: ['Branch', 'Tawi'],
  firstName: ['First name', 'Jina la kwanza'],
  lastName: ['Last name', 'Jina la mwisho'],
  fullName: ['Full name', 'Jina kamili'],
  phoneNumber: ['Phone', 'Simu'],
  nationalId: ['ID number', 'Namba ya kitambulisho'],
  monthlyIncome: ['Monthly income', 'Kipato cha mwezi'],
  loanOfficerUserId: ['Loan officer', 'Afisa mikopo'],
  assignedToUserId: ['Assigned to', 'Mhusika'],
  requestedAmount: ['Amount asked for', 'Kiasi kilichoombwa'],
  requestedDuration: ['Duration', 'Muda'],
  purpose: ['Purpose', 'Lengo'],
  amount: ['Amount', 'Kiasi'],
  totalRepaid: ['Total repaid', 'Jumla iliyolipwa'],
  outstandingPrincipal: ['Outstanding principal', 'Deni la mtaji'],
  outstandingInterest: ['Outstanding interest', 'Deni la riba'],
  accruedPenalty: ['Penalty', 'Faini'],
  interestRatePerAnnum: ['Interest (% a year)', 'Riba (% kwa mwaka)'],
  reference: ['Reference', 'Rejea'],
  description: ['Description', 'Maelezo'],
  resolution: ['Resolution', 'Utatuzi'],
});

/** A field that is not listed reads as words: `nextOfKinPhone` is "Next of kin phone". */
function fieldLabel(field: string): string {
  const label = fieldNames.label(field);
  return label === field
    ? asWords(field.replace(/(User)?Id$/, '').replaceAll(/[A-Z]/g, (capital) => ` ${capital.toLowerCase()}`))
    : label;
}

function nameBehind(field: string, id: string): string | undefined {
  if (field === 'clientId') return clientName({ clientId: id });
  if (field === 'productId') return products.data?.find(({ productId }) => productId === id)?.name ?? id;
  if (field === 'groupId') return groups.data?.find(({ groupId }) => groupId === id)?.groupName ?? id;
  if (field === 'branchId') return branches.data?.find(({ branchId }) => branchId === id)?.name ?? id;
  return field.endsWith('UserId') ? staffName(id) : undefined;
}

function shownValue(field: string, value: unknown): string {
  if (value == null || value === '') return '—';
  if (typeof value === 'string') return nameBehind(field, value) ?? value.replaceAll('_', ' ');
  return typeof value === 'number' && /amount|value|income|expenses|fee|limit/i.test(field)
    ? formatMoney(value)
    : JSON.stringify(value);
}

function valuesIn(json = '{}'): Map<string, unknown> {
  try {
    return new Map(Object.entries(JSON.parse(json)));
  } catch {
    return new Map();
  }
}

export function changesOf({ previousValues, newValues }: AuditEntry) {
  const [before, after] = [valuesIn(previousValues), valuesIn(newValues)];
  return [...new Set([...after.keys(), ...before.keys()])].map((field) => ({
    label: fieldLabel(field),
    before: shownValue(field, before.get(field)),
    after: shownValue(field, after.get(field)),
  }));
}
