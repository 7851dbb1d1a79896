/*
 * Saves who holds which farming role and which policies are on, both kept under `security` in the
 * farm records. Each function checks the right first, reads the old value, replaces `security`
 * through changeFarm and then records both values for the audit trail. The farm records must have
 * loaded before either is called, since changeFarm throws without them.
 */
import { FARMING_ROLE_KEYS, type PolicyFlag } from '#contract/farming/roles.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { recordAudit } from '../oversight/audit-trail.ts';
import { may } from '../oversight/rights.ts';
import { changeFarm, farmBlob } from '../store/farm-store.ts';

export function assignFarmingRole(personKey: string, role: string): void {
  if (!may('settings.manage')) {
    return toast(
      lang('Only owner/admin can manage farming roles.', 'Mmiliki/msimamizi pekee husimamia majukumu ya kilimo.'),
      'error',
    );
  }
  if (!FARMING_ROLE_KEYS.some((key) => key === role)) {
    return toast(lang('Choose a valid farming role.', 'Chagua jukumu sahihi la kilimo.'), 'error');
  }
  // Read before changeFarm, after which the blob would already show the new role. A person with no
  // saved role is recorded as ''.
  const before = { role: farmBlob().security.memberRoles[personKey] ?? '' };
  // changeFarm replaces `security` as a whole, so without the two spreads the policies and
  // everyone else's roles would be lost.
  changeFarm(({ security }) => ({
    security: { ...security, memberRoles: { ...security.memberRoles, [personKey]: role } },
  }));
  recordAudit('settings', personKey, 'Farming role assigned', {
    before,
    after: { role },
    note: 'Farming module role assignment changed.',
  });
  toast(lang('Farming role saved.', 'Jukumu la kilimo limehifadhiwa.'));
}

export function toggleSecurityFlag(flag: PolicyFlag): void {
  if (!may('settings.manage')) {
    return toast(
      lang(
        'Only owner/admin can change module security settings.',
        'Mmiliki/msimamizi pekee hubadilisha mipangilio ya usalama.',
      ),
      'error',
    );
  }
  const was = farmBlob().security[flag];
  changeFarm(({ security }) => ({ security: { ...security, [flag]: !was } }));
  recordAudit('settings', 'contract-farming', 'Security setting changed', {
    before: { [flag]: was },
    after: { [flag]: !was },
    note:
      flag === 'requirePaidActivityDualApproval'
        ? 'Paid activity dual approval policy changed.'
        : `Farming policy "${flag}" toggled.`,
  });
}
