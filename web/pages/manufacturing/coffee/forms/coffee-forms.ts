/*
 * Gathers the coffee forms of all groups into one table, together with the setup sheets that open
 * in their own way.
 */
import type { FormTable } from '../../forms/plain-form.ts';
import { MOVEMENT_FORMS } from '../movements/movement-forms.tsx';
import { GROWER_FORMS } from './grower-forms.tsx';
import { INTAKE_FORMS } from './intake-forms.tsx';
import { PROCESSING_FORMS } from './processing-forms.tsx';
import { RECEPTION_FORMS } from './reception-forms.tsx';
import { SELLING_FORMS } from './selling-forms.tsx';
import { STORE_FORMS } from './store-forms.tsx';

/**
 * A later spread wins where a key repeats. The setup sheets are imported on opening, so this table
 * does not load their code up front.
 */
export const FORMS: FormTable = {
  ...GROWER_FORMS,
  ...INTAKE_FORMS,
  ...RECEPTION_FORMS,
  ...PROCESSING_FORMS,
  ...STORE_FORMS,
  ...MOVEMENT_FORMS,
  ...SELLING_FORMS,
  'coffee-settings': async () => (await import('../setup/settings-form.tsx')).openSettingsSheet(),
  'coffee-manage-grades': async () => (await import('../setup/grade-sheet.tsx')).openGradeSheet(),
  'coffee-role-switch': async ({ tab }) => (await import('../setup/role-scope.tsx')).openRoleScope(tab),
};
