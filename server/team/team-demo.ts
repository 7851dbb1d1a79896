/*
 * Fills the demo company with three colleagues, one open invitation and a dismissed setup wizard.
 * Everything goes through the API, so the data meets the same checks as other requests to those
 * routes.
 */
import { generateMemberPassword } from '#contract/team/member-password.ts';
import { defineDemo } from '#server/platform/demo.ts';

export const teamDemo = defineDemo({
  name: 'team',
  stage: 'opening',
  async fill({ api, arushaBranchId }) {
    const colleagues = [
      {
        fullName: 'Godfrey Massawe',
        email: 'godfrey@demo.test',
        phone: '+255713420118',
        role: 'cpa',
        moduleAccess: ['accounting', 'payments', 'tra_vfd', 'reporting', 'inventory', 'teamwork'],
        primaryModule: 'accounting',
      },
      {
        fullName: 'Zawadi Kileo',
        email: 'zawadi@demo.test',
        phone: '+255765231904',
        role: 'hr_manager',
        moduleAccess: ['hr_payroll', 'teamwork'],
        primaryModule: 'hr_payroll',
      },
      {
        fullName: 'Hamisi Laizer',
        email: 'hamisi@demo.test',
        phone: '+255784650327',
        role: 'sales_ops',
        moduleAccess: ['inventory', 'pos', 'crm', 'teamwork'],
        accessAllBranches: false,
        branchIds: [arushaBranchId],
      },
    ];
    // Awaited one by one, so the colleagues are created in the order listed and the first failure
    // stops the rest.
    for (const colleague of colleagues) {
      await api.post('/api/auth/team/members', { ...colleague, password: generateMemberPassword() });
    }
    // An invitation carries no password, and nothing here accepts it, so the demo has one still
    // pending.
    await api.post('/api/auth/team/invite', {
      fullName: 'Upendo Shayo',
      email: 'upendo@demo.test',
      phone: '+255622118745',
      role: 'cashier',
      moduleAccess: ['pos'],
    });
    await api.patch('/api/tenants/settings', { onboardingWizardDismissedAt: new Date().toISOString() });
  },
});
