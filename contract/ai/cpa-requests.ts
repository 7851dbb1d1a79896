import type { OfTenant } from '../requests.ts';
import type { AiUsage, ReportTemplate } from './agent-session.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** Newest first. */
    'GET /ai-cpa/sessions': {
      query: OfTenant;
      reply: { sessions?: { sessionId?: string; id?: string; createdAt?: string }[] };
    };
    'GET /ai-cpa/templates': { reply: { templates?: (Partial<ReportTemplate> & { id?: string; name?: string })[] } };
    'GET /ai-cpa/usage': { query: OfTenant; reply: AiUsage };
    /** Only success counts: it confirms that answers keep to the company's own data. */
    'GET /ai-cpa/limits': { query: OfTenant };
    /** Registers a document by its name and size. Its content stays on the device. */
    'POST /ai-cpa/documents': { body: OfTenant & { userId: string; filename: string; fileSizeMb: number } };
  }
}
