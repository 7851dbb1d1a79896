import type { DictatedFields } from '#contract/attorneys/field-log/field-log.ts';

/** The members of a fill that say something. */
export function heard<Values extends object>(values: Values): Partial<Values> {
  const said: Partial<Values> = {};
  for (const name in values) if (values[name] !== undefined && values[name] !== null) said[name] = values[name];
  return said;
}

function numberIn(value: string | number | undefined): number | undefined {
  const text = String(value ?? '').trim();
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined;
}

/** The model may answer a tick with "1" or "false", and a number in quotes. */
export function filledFields(fields: DictatedFields): DictatedFields {
  const { billable, minutes, durationMinutes, amountTzs, rateSnapshot, ...texts } = heard(fields);
  return heard({
    ...texts,
    billable: billable === undefined ? undefined : ['true', '1'].includes(String(billable)),
    minutes: numberIn(minutes),
    durationMinutes: numberIn(durationMinutes),
    amountTzs: numberIn(amountTzs),
    rateSnapshot: numberIn(rateSnapshot),
  });
}
