/*
 * Gives each farming role its English and Swahili name and a tone, so that a stored key such as
 * `farm_manager` can be shown as text.
 */
import type { FarmingRole } from '#contract/farming/roles.ts';
import { vocabulary } from '#ui/vocabulary.ts';

export const farmingRoles = vocabulary<FarmingRole>({
  farm_worker: ['Worker', 'Mfanyakazi', 'neutral'],
  field_officer: ['Field officer', 'Afisa ugani', 'info'],
  farm_manager: ['Farm manager', 'Meneja wa shamba', 'success'],
  accountant: ['Accountant', 'Mhasibu', 'warning'],
  owner_admin: ['Owner/Admin', 'Mmiliki/Msimamizi', 'accent'],
  executive: ['Executive', 'Mtendaji', 'highlight'],
});
