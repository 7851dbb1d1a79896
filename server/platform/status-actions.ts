/*
 * Turns a move of a record's status into an action that a route can run. A run fetches the record
 * through `getInScope`, checks the body, then the move, and only after that stores the new status
 * with who made it and when. The optional steps sit around that store: `changes` adds to what is
 * written, and `after` runs once it is written, with the record before and after.
 */
import type * as v from 'valibot';
import type { Right } from '#contract/auth/permissions.ts';
import { type Noun, thisOne } from '#contract/record-names.ts';
import { isOpenTo, type StatusMove } from '#contract/status-actions.ts';
import { capitalise, type Words } from '#contract/wording.ts';
import { getInScope } from './company/branch-scope.ts';
import type { MemberContext } from './context.ts';
import { refuse } from './refuse.ts';
import { statusWords } from './status-words.ts';
import type { Changes, Collection, Stored } from './store/collection.ts';
import { validate } from './validate.ts';

interface Steps<Row, Input> {
  /** Stamps `<stamp>At` and `<stamp>ByUserId`. By default the new status: `approvedAt`, `checkedInByUserId`. */
  stamp?: string;
  /** Further fields to store, by default the body's. It may refuse, and may name another status. */
  changes?: (context: MemberContext & { body: Input }, record: Stored<Row>) => Changes<Row>;
  /** What follows from the move, such as a posting. A refusal undoes the move. */
  after?: (context: MemberContext & { body: Input }, record: Stored<Row>, previous: Stored<Row>) => void;
}

interface Moved<Row> {
  record: Stored<Row>;
  previous: Stored<Row>;
  /**
   * Taken from the move's own update, whereas `record` is read again once `after` has run.
   */
  status: string;
}

export interface StatusAction<Row, Admitted = unknown> {
  body: v.GenericSchema<Admitted, object> | undefined;
  permission: Right | undefined;
  run<Id extends string>(
    context: MemberContext & { body: unknown },
    collection: Collection<Row, Id>,
    id: string,
  ): Moved<Row>;
}

/**
 * Drops a space, underscore or hyphen and raises the character behind it: `signed_off` gives
 * `signedOff`, hence `signedOffAt`.
 */
const camelCase = (status: string) => status.replaceAll(/[\s_-](\w)/g, (_, letter: string) => letter.toUpperCase());

function refuseMove(noun: Noun, status: string, from: readonly string[]): never {
  const [english, swahili] = thisOne(noun);
  const [now, sasa] = statusWords(status);
  const needed = from.map((one) => statusWords(one)[0]).join(' or ');
  // A status that is among `from` did not itself stop the move, so naming it would mislead.
  // Otherwise a draft that had to be submitted or in review "is draft, not submitted or in
  // review".
  const words: Words = from.includes(status)
    ? [`${capitalise(english)} is not ready for that.`, `Hatua hiyo bado haiwezekani kwa ${swahili}.`]
    : [`${capitalise(english)} is ${now}, not ${needed}.`, `Hatua hii haiwezekani: hali ya ${swahili} ni "${sasa}".`];
  refuse(409, 'invalid_status', words, { status });
}

/** One of the `actions` of `collectionRoutes`: a move of the record's table, and what the server adds to it. */
export function statusAction<Row extends { status: string }>(
  move: StatusMove<NoInfer<Row>>,
  steps?: Steps<Row, unknown> & { body?: undefined },
): StatusAction<Row>;
export function statusAction<Row extends { status: string }, Admitted, Input extends object>(
  move: StatusMove<NoInfer<Row>>,
  steps: Steps<Row, Input> & { body: v.GenericSchema<Admitted, Input> },
): StatusAction<Row, Admitted>;
export function statusAction<Row extends { status: string }>(
  move: StatusMove<Row>,
  steps: Steps<Row, object> & { body?: v.GenericSchema<unknown, object> | undefined } = {},
): StatusAction<Row> {
  const { stamp = camelCase(move.to) } = steps;
  return {
    body: steps.body,
    permission: move.permission,
    run(request, collection, id) {
      const previous = getInScope(request, collection, id);
      // Without a schema the steps get an empty object, whatever the request carried.
      const context = { ...request, body: steps.body ? validate(steps.body, request.body) : {} };
      if (!isOpenTo(move, previous)) refuseMove(collection.noun, previous.status, move.from);

      const stamps = { [`${stamp}At`]: new Date().toISOString(), [`${stamp}ByUserId`]: context.userId };
      // The order matters: status and stamps come after the body, so a body field of the same name
      // cannot replace them.
      const moved = { ...previous, ...(!steps.changes && context.body), status: move.to, ...stamps };
      // Spread last, so `changes` wins over the status and stamps above. The stamp's name stays
      // that of `move.to`.
      const record = collection.update(context, id, { ...moved, ...steps.changes?.(context, previous) });
      steps.after?.(context, record, previous);
      return { record: collection.get(context, id), previous, status: record.status };
    },
  };
}
