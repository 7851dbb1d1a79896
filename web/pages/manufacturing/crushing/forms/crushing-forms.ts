/*
 * Joins the groups of crushing forms into one table, where a repeated key takes the later entry.
 */
import type { FormTable } from '../../forms/plain-form.ts';
import { ROLE_SWITCH } from '../frame/names.ts';
import { COST_FORM } from './cost-form.ts';
import { DISPATCH_FORMS } from './dispatch-forms.tsx';
import { EQUIPMENT_FORMS } from './equipment-forms.ts';
import { PRODUCTION_FORMS } from './production-forms.tsx';

export const FORMS: FormTable = {
  ...PRODUCTION_FORMS,
  ...DISPATCH_FORMS,
  ...EQUIPMENT_FORMS,
  ...COST_FORM,
  // The module behind this entry is loaded only when it is called.
  [ROLE_SWITCH]: async ({ tab }) => (await import('../setup/role-scope.tsx')).openRoleScope(tab),
};
