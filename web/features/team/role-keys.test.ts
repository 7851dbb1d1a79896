/*
 * Checks which roles `patchModeRoles` keeps, drops and adds.
 */
import { expect, test } from 'vitest';
import '#contract/manufacturing/coffee/roles.ts';
import { patchModeRoles } from './role-keys.ts';

test("replacing one mode's roles keeps the other modes', and never returns a platform role", () => {
  const held = ['sales_ops', 'coffee_clerk', 'coffee_grader', 'crushing_guard'];
  const coffee = ['coffee_clerk', 'coffee_grader', 'coffee_manager'];
  expect(patchModeRoles(held, coffee, ['coffee_manager', '', 'cpa'])).toEqual(['crushing_guard', 'coffee_manager']);
  // Neither list holds a platform role, so the first role counts as primary. `coffee_clerk` is
  // kept because it is a mode role; `loan_officer` below is not one and is left out.
  expect(patchModeRoles(['coffee_clerk', 'gate_officer'], ['gate_officer'], [])).toEqual(['coffee_clerk']);
  expect(patchModeRoles(['loan_officer', 'gate_officer'], ['gate_officer'], [])).toEqual([]);
});
