import { inBoth } from '#contract/both-languages.ts';
import type { ModuleKey } from '#contract/company/module-keys.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import type { MemberContext } from '#server/platform/context.ts';
import type { Condition } from '#server/platform/store/query.ts';

export interface Origin {
  /** The record or records that a message is about: whoever may not see one of them does not read of it here. */
  aboutId?: string | string[] | undefined;
  /** A templated message is listed among the deliveries, and not among the SMS. */
  templateKey?: string | undefined;
  /** Names the sending screen or service; its first word may close the message to other modules. */
  messageGroup?: string | undefined;
}

/**
 * Pay, applications and loans are read only by members who may open the module that wrote of them. A message's group
 * begins with the word here. What was written in a mailbox is read there alone.
 */
const PRIVATE_GROUPS: Record<string, readonly ModuleKey[]> = {
  hr: ['hr_payroll'],
  recruiting: ['hr_payroll'],
  microfinance: ['microfinance'],
  mail: [],
};

export const PRIVATE = inBoth(['Private message', 'Ujumbe wa faragha']);

const closedGroups = (context: MemberContext) =>
  Object.keys(PRIVATE_GROUPS).filter((group) => !holdsModule(context, PRIVATE_GROUPS[group] ?? []));

/** Says of a message whether it is closed to this member. */
export function closedTo(context: MemberContext): (message: Origin) => boolean {
  const closed = closedGroups(context);
  return ({ messageGroup = '' }) => closed.includes(messageGroup.split('-', 1)[0] ?? '');
}

/** Leaves out the closed ones, where a search would tell whom they went to. */
export function withoutClosed(context: MemberContext): Condition {
  const group = `ifnull(data ->> '$.messageGroup', '')`;
  const firstWord = `substr(${group}, 1, instr(${group} || '-', '-') - 1)`;
  return [`${firstWord} NOT IN (SELECT value FROM json_each(?))`, JSON.stringify(closedGroups(context))];
}
