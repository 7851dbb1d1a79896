import { fillsHaulageForms, keepsFleetRecords } from '#server/fleet/form-keepers.ts';
import type { Caller } from '#server/platform/company/module-roles.ts';
import { holdsModule } from '#server/platform/company/rights.ts';
import { HR_AREA } from '../hr-access.ts';

/** Who may add an employee, with the department and the job title. */
export const staffing = {
  admits: (context: Caller) =>
    holdsModule(context, HR_AREA.modules) || keepsFleetRecords(context) || fillsHaulageForms(context),
};
