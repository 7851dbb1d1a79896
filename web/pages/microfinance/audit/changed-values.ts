import type { AuditEntry } from '#contract/microfinance/office-records.ts';
import { formatMoney } from '#core/money.ts';
import { branches } from '#core/session/locations.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { fieldLabel } from '../field-labels.ts';
import { groups, products } from '../lending-data.ts';
import { clientName, staffName } from '../names.ts';

const MOMENT = /^\d{4}-\d\d-\d\dT[\d:.]+Z$/;

function nameBehind(field: string, id: string): string | undefined {
  if (field === 'clientId') return clientName({ clientId: id });
  if (field === 'productId') return products.data?.find(({ productId }) => productId === id)?.name ?? id;
  if (field === 'groupId') return groups.data?.find(({ groupId }) => groupId === id)?.groupName ?? id;
  if (field === 'branchId') return branches.data?.find(({ branchId }) => branchId === id)?.name ?? id;
  return field.endsWith('UserId') ? staffName(id) : undefined;
}

function shownValue(field: string, value: unknown): string {
  if (value == null || value === '') return '—';
  if (typeof value === 'string' && MOMENT.test(value)) return formatDateTime(value);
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
