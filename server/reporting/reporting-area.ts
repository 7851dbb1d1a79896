import * as v from 'valibot';
import { CSV_MEDIA_TYPE, writeCsv } from '#contract/files/csv.ts';
import { FINANCE_ROLES, REPORT_KEYS } from '#contract/reporting/report-export.ts';
import { defineArea } from '#server/platform/area.ts';
import { refuse } from '#server/platform/refuse.ts';
import { LongAnswer } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { executiveDashboard } from './executive-dashboard.ts';
import { boundedScope } from './report-request.ts';
import { reportTables } from './report-tables.ts';

const exportInput = v.object({
  reportKey: v.picklist(REPORT_KEYS),
  format: v.optional(v.literal('csv')),
  periodStart: v.optional(v.string()),
  periodEnd: v.optional(v.string()),
});

export const reportingArea = defineArea({
  modules: ['reporting'],
  readModules: ['dashboard', 'ai_cpa', 'accounting'],
  closedToCashiers: true,
  routes: [
    serve('GET /reporting/executive-dashboard', (context) =>
      executiveDashboard(context, boundedScope(context, context.query)),
    ),

    serve('POST /reporting/export', { body: exportInput }, (context) => {
      if (!context.member.roles.some((role) => FINANCE_ROLES.includes(role))) {
        refuse(403, 'finance_role_required', [
          'Only finance staff can export reports.',
          'Ni watu wa fedha pekee wanaoweza kuhamisha ripoti.',
        ]);
      }
      const { reportKey } = context.body;
      const scope = boundedScope(context, context.body);
      return new LongAnswer(async () => ({
        content: writeCsv(await reportTables[reportKey](context, scope)),
        contentType: CSV_MEDIA_TYPE,
        filename: `${reportKey}-${scope.to}.csv`,
      }));
    }),
  ],
});
