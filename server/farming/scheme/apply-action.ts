/*
 * Turns a submitted scheme form into a changed record and an audit entry. The action type picks a
 * row with the handler, the entity type and the audit verb; the handler does the work, and the id
 * of the record it returns goes into the audit.
 */
import { inListedWords } from '#contract/farming/scheme-words.ts';
import type { ActionType, Details } from '#contract/farming/scheme.ts';
import { recordAudit } from '#server/platform/audit.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { addFarmer, addVisit, followUpVisit, updateFarmer } from './farmer-actions.ts';
import { agreeContract, changeContract, gradeIntake, issueInput, receiveIntake } from './harvest-actions.ts';
import { resolveDispute, reviewSettlement } from './settlement-actions.ts';

type Apply = (context: MemberContext, details: Details) => { id: string };

/**
 * The Record type demands a row for each ActionType, so a new action does not compile until it has
 * a handler.
 */
const ACTIONS: Record<ActionType, [apply: Apply, entityType: string, action: 'created' | 'updated']> = {
  'new-farmer': [addFarmer, 'farmer', 'created'],
  'farmer-update': [updateFarmer, 'farmer', 'updated'],
  contract: [agreeContract, 'farming_contract', 'created'],
  'contract-update': [changeContract, 'farming_contract', 'updated'],
  visit: [addVisit, 'field_visit', 'created'],
  'visit-update': [followUpVisit, 'field_visit', 'updated'],
  inputs: [issueInput, 'input_issue', 'created'],
  intake: [receiveIntake, 'harvest_intake', 'created'],
  'intake-grade': [gradeIntake, 'harvest_intake', 'updated'],
  settlement: [reviewSettlement, 'farmer_settlement', 'updated'],
  'dispute-resolve': [resolveDispute, 'farmer_settlement', 'updated'],
};

/** Answers the record that the form made or changed. */
export function applyAction(context: MemberContext, actionType: ActionType, details: Details): { id: string } {
  const [apply, entityType, action] = ACTIONS[actionType];
  // The handler gets the details only after inListedWords. The audit is written afterwards, so a
  // form that is refused leaves no entry.
  const record = apply(context, inListedWords(details));
  recordAudit(context, { entityType, entityId: record.id, action, summary: record.id });
  return record;
}
