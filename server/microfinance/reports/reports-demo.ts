import { addMonths, startOfMonth, today } from '#contract/calendar-day.ts';
import type { BotReturn } from '#contract/microfinance/reports/bot-return.ts';
import { defineDemo } from '#server/platform/demo.ts';
import { institutionName } from '../client-messages.ts';
import { lendingDemo } from '../loans-demo.ts';

export const lendingReportsDemo = defineDemo({
  name: 'microfinance-reports',
  needs: [lendingDemo],
  async fill({ api, context }) {
    const [licenseNumber, hqRegion, hqDistrict] = ['MSP2-0417', 'Dar es Salaam', 'Ilala'];
    await api.patch('/api/tenants/settings', {
      mfBotLicenseNumber: licenseNumber,
      mfHqRegion: hqRegion,
      mfHqDistrict: hqDistrict,
    });
    for (const monthsAgo of [3, 2, 1]) {
      const start = addMonths(startOfMonth(today()), -monthsAgo);
      const { returnId } = await api.post<BotReturn>('/api/mf/bot-returns/generate', {
        period: start.slice(0, 7),
        institutionName: institutionName(context),
        licenseNumber,
        physicalAddress: 'Uhuru Street, Kariakoo',
        branchCount: 2,
        totalStaffCount: 6,
        loanOfficerCount: 2,
        openingGrossLoanPortfolio: 0,
        personnelCosts: 180_000,
        otherOperatingExpenses: 45_000,
        loanLossProvisionExpense: 30_000,
        hqRegion,
        hqDistrict,
      });
      if (monthsAgo > 1) await api.post(`/api/mf/bot-returns/${returnId}/submit`, {});
    }
    for (const reportType of ['portfolio_trend', 'collection_report', 'aging_analysis']) {
      await api.post('/api/mf/reports/generate', { reportType, periodFrom: addMonths(today(), -3), periodTo: today() });
    }
  },
});
