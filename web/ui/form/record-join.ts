import { type ReadonlySignal, signal, type Signal } from '@preact/signals';
import { fieldsOf } from '#contract/fields.ts';
import { isSame } from '#contract/same-value.ts';
import type { Failure } from '#core/requests/request.ts';
import { readAfresh, type RecordRead } from '#core/saves/save.ts';
import type { EditedRecord } from './edited-record.ts';

/** The value that a field could have instead, where both the person and somebody else have changed it. */
export interface OtherValue {
  value: unknown;
  /** False once theirs was taken: then this is the person's own. */
  isTheirs: boolean;
  /** What it says, where the form knows better than the control. */
  text?: string | undefined;
}

export type OtherValues = Partial<Record<string, OtherValue>>;

export interface RecordJoin<Values> {
  others: ReadonlySignal<OtherValues>;
  /** The record as it was last read or saved. */
  stored: () => Values;
  /** Exchanges these fields' values with the other ones. */
  exchange: (names: readonly string[]) => void;
  /** These fields were edited when they held other values than the record does by now. */
  resume: (before: Partial<Values>) => void;
  /** What the person sees from now on is what is stored. */
  startFrom: (values: Values, isSaved: boolean) => void;
  /**
   * Brings the form up to date with its record, and says why it may not be saved yet. With a `part`, only what both have
   * changed in that part is asked about: the rest waits until it is saved itself.
   */
  catchUp: (record: EditedRecord<Values> | undefined, part?: readonly (keyof Values)[]) => Promise<Readiness>;
}

type Readiness = { hindrance: Failure | string } | { read?: RecordRead; hasTheirs: boolean };

/** What a value says, apart from its spelling: a server may store "0754 123 456" as "+255754123456". */
function plain(value: unknown): string {
  // In a list, it trims the texts.
  if (typeof value !== 'string') return JSON.stringify(value ?? '').replaceAll(/\s*"\s*/g, '"');
  const text = value.toLowerCase().replaceAll(/\s|-(?=\p{L})/gu, '');
  const letters = text.replaceAll(/[^\p{L}\p{N}]/gu, '').replace(/^(255|0)(?=\d{9}$)/, '');
  // In a short text every sign counts: "-5" is not 5, and "A+" is not "A-".
  return letters.length < 9 ? text : letters;
}

export function createRecordJoin<Values extends object>(values: Signal<Values>, start: Values): RecordJoin<Values> {
  const others = signal<OtherValues>({});
  let before = start;
  let sent = start;
  /** As it was before the last save. The server may have tidied up what that changed, which is nobody else's change. */
  let beforeSave: Values | undefined;
  let rules: Partial<EditedRecord<Values>> = {};

  function offer(names: readonly string[], source: Values, isTheirs: boolean) {
    const [other, onScreen] = [new Map(Object.entries(source)), new Map(Object.entries(values.peek()))];
    const describe = new Map<string, (other: unknown, onScreen: unknown) => string>(
      Object.entries(rules.inWords ?? {}),
    );
    const offered = names.map((name) => {
      const value = other.get(name);
      return [name, { value, isTheirs, text: describe.get(name)?.(value, onScreen.get(name)) }];
    });
    others.value = { ...others.peek(), ...Object.fromEntries(offered) };
  }

  /**
   * The fields of the last save, also of one without a reply, that the server holds in another spelling. Of one that
   * succeeded, also those that it filled in where they were sent empty.
   */
  function tidied(theirs: Values): Partial<Values> {
    const [saved, mine] = [fieldsOf(sent), fieldsOf(values.peek())];
    return Object.fromEntries(
      Object.entries(theirs).filter(([name, value]) => {
        const own = saved[name];
        const isChangedAgain = !isSame(mine[name], own);
        // What was stored already, and left alone since, is for others to change.
        const earlier = fieldsOf((isChangedAgain && beforeSave) || before)[name];
        if (isSame(earlier, own)) return false;
        if ((own ?? '') === '') return !value || (beforeSave && isChangedAgain);
        return plain(value) === plain(own);
      }),
    ) as Partial<Values>;
  }

  async function catchUp(
    record: EditedRecord<Values> | undefined,
    part?: readonly (keyof Values)[],
  ): Promise<Readiness> {
    if (!record) return { hasTheirs: false };
    const { joinChanges, withOwnSave, deletedText, contestedText, newTotalText } = record.joining;
    const current = await readAfresh(record.read);
    if (!current.ok) return { hindrance: current.status === 404 ? deletedText() : current };
    const mine = values.peek();
    const theirs = { ...before, ...current.data.values };
    const known = { ...withOwnSave({ before, sent, theirs }, record), ...tidied(theirs) };
    const joined = joinChanges({ before: known, mine, theirs }, record);
    const contested = joined.contested.filter((name) => !part || part.includes(name));
    const waiting = joined.contested.filter((name) => !contested.includes(name));
    before = { ...theirs, ...(Object.fromEntries(waiting.map((name) => [name, known[name]])) as Partial<Values>) };
    sent = joined.values;
    values.value = joined.values;

    rules = record;
    others.value = {};
    offer(contested, theirs, true);
    if (contested.length > 0) return { hindrance: contestedText() };
    const { total } = record;
    if (total && !isSame(total(mine), total(joined.values))) return { hindrance: newTotalText() };
    return { read: current.data, hasTheirs: joined.hasTheirs && !beforeSave };
  }

  return {
    others,
    stored: () => before,
    catchUp,
    exchange(chosen) {
      const shown = values.peek();
      const together: readonly string[] = rules.together ?? [];
      // Somebody else's price in one's own currency is neither's.
      const group = chosen.some((name) => together.includes(name)) ? together : [];
      const names = Object.keys(others.peek()).filter((name) => chosen.includes(name) || group.includes(name));
      const other = Object.fromEntries(names.map((name) => [name, others.peek()[name]?.value]));
      const isTheirs = names.some((name) => others.peek()[name]?.isTheirs);
      values.value = { ...shown, ...other };
      offer(names, shown, !isTheirs);
    },
    resume(earlier) {
      before = { ...before, ...earlier };
      sent = before;
    },
    startFrom(next, isSaved) {
      beforeSave = isSaved ? before : undefined;
      before = next;
      sent = next;
      others.value = {};
    },
  };
}
