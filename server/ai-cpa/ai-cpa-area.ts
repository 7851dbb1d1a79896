/*
 * Answers the AI CPA routes: it lists past chat sessions and report templates, adds up model usage
 * and registers documents. Sessions and usage records live in stores kept elsewhere, which are
 * read with the request context; only the registered documents have a collection of their own
 * here. The schema for a new document is handed to serve along with its route, and the handler
 * inserts context.body as it comes.
 */
import * as v from 'valibot';
import type { ReportTemplate } from '#contract/ai/agent-session.ts';
import { inBoth } from '#contract/both-languages.ts';
import { sumBy } from '#contract/money.ts';
import { agentSessions } from '#server/ai-agent/agent-sessions.ts';
import { modelUsage } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

const TEMPLATES: ReportTemplate[] = [
  {
    operationKey: 'query-to-report',
    displayName: inBoth(['Business performance', 'Utendaji wa biashara']),
    description: inBoth([
      'Revenue, costs and profit for the year so far',
      'Mapato, gharama na faida ya mwaka hadi sasa',
    ]),
  },
  {
    operationKey: 'vat-review',
    displayName: inBoth(['VAT review', 'Ukaguzi wa VAT']),
    description: inBoth([
      'Output and input VAT before the monthly return',
      'VAT ya mauzo na manunuzi kabla ya ritani ya mwezi',
    ]),
  },
  {
    operationKey: 'receivables-review',
    displayName: inBoth(['Receivables review', 'Ukaguzi wa madeni ya wateja']),
    description: inBoth(['Who owes the most, and for how long', 'Nani anadaiwa zaidi, na kwa muda gani']),
  },
  {
    operationKey: 'audit-readiness',
    displayName: inBoth(['Audit readiness', 'Utayari wa ukaguzi']),
    description: inBoth([
      'What an auditor will ask for, and what is missing',
      'Mkaguzi ataomba nini, na nini kinakosekana',
    ]),
  },
];

/**
 * A name of 1 to 255 characters and a finite size above zero: 0, -1 and Infinity are turned down,
 * 0.01 passes.
 */
const documentInput = v.object({
  filename: v.pipe(v.string(), v.nonEmpty(), v.maxLength(255)),
  fileSizeMb: v.pipe(v.number(), v.finite(), v.gtValue(0)),
});

/**
 * Keeps a name and a size under a documentId, and no file content, since the input schema takes
 * none.
 */
const registeredDocuments = defineCollection<
  v.InferOutput<typeof documentInput> & { documentId: string },
  'documentId'
>({
  name: 'ai-cpa-documents',
  module: 'ai_cpa',
  noun: 'document',
  idField: 'documentId',
});

/**
 * Sessions without a message are dropped before the order is reversed, and of the rest only the id
 * and the creation time go out, not the messages.
 */
export const aiCpaArea = defineArea({
  modules: ['ai_cpa'],
  routes: [
    serve('GET /ai-cpa/sessions', (context) => ({
      sessions: agentSessions
        .list(context, { userId: context.userId, activeModule: 'ai-cpa' })
        .filter((session) => session.messages.length > 0)
        .map(({ sessionId, createdAt }) => ({ sessionId, createdAt }))
        .toReversed(),
    })),

    serve('GET /ai-cpa/templates', () => ({ templates: TEMPLATES })),

    serve('GET /ai-cpa/usage', (context) => {
      // Read once, so that the count and both sums speak of the same records.
      const records = modelUsage.list(context);
      return {
        recordCount: records.length,
        totalInputTokens: sumBy(records, (record) => record.inputTokens),
        totalOutputTokens: sumBy(records, (record) => record.outputTokens),
      };
    }),

    serve('GET /ai-cpa/limits', (context) => ({ tenantId: context.tenantId })),

    serve('POST /ai-cpa/documents', { body: documentInput }, (context) =>
      reply(201, registeredDocuments.insert(context, context.body)),
    ),
  ],
});
