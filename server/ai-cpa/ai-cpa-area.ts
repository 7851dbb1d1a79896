import * as v from 'valibot';
import type { AiUsage, ReportTemplate } from '#contract/ai/agent-session.ts';
import { sumBy } from '#contract/money.ts';
import { agentSessions } from '#server/ai-agent/agent-sessions.ts';
import { modelUsage } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import { reply, route } from '#server/platform/route.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const TEMPLATES: ReportTemplate[] = [
  {
    operationKey: 'query-to-report',
    displayName: 'Business performance',
    description: 'Revenue, costs and profit for the year so far',
  },
  {
    operationKey: 'vat-review',
    displayName: 'VAT review',
    description: 'Output and input VAT before the monthly return',
  },
  {
    operationKey: 'receivables-review',
    displayName: 'Receivables review',
    description: 'Who owes the most, and for how long',
  },
  {
    operationKey: 'audit-readiness',
    displayName: 'Audit readiness',
    description: 'What an auditor will ask for, and what is missing',
  },
];

const documentInput = v.object({
  filename: v.pipe(v.string(), v.nonEmpty(), v.maxLength(255)),
  fileSizeMb: v.pipe(v.number(), v.finite(), v.gtValue(0)),
});

const registeredDocuments = defineCollection<
  v.InferOutput<typeof documentInput> & { documentId: string },
  'documentId'
>({
  name: 'ai-cpa-documents',
  module: 'ai_cpa',
  noun: 'document',
  idField: 'documentId',
});

export const aiCpaArea = defineArea({
  prefix: '/api/ai-cpa',
  modules: ['ai_cpa'],
  routes: [
    route('GET /sessions', (context) => ({
      sessions: agentSessions
        .list(context, { userId: context.userId, activeModule: 'ai-cpa' })
        .filter((session) => session.messages.length > 0)
        .map(({ sessionId, createdAt }) => ({ sessionId, createdAt }))
        .toReversed(),
    })),

    route('GET /templates', () => ({ templates: TEMPLATES })),

    route('GET /usage', (context): AiUsage => {
      const records = modelUsage.list(context);
      return {
        recordCount: records.length,
        totalInputTokens: sumBy(records, (record) => record.inputTokens),
        totalOutputTokens: sumBy(records, (record) => record.outputTokens),
      };
    }),

    route('GET /limits', (context) => ({ tenantId: context.tenantId })),

    route('POST /documents', { body: documentInput }, (context) =>
      reply(201, registeredDocuments.insert(context, context.body)),
    ),
  ],
});
