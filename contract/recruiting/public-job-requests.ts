import type { ListedOrBare } from '../requests.ts';
import type { JobApplication } from './application.ts';
import type { PublicJob } from './public-job.ts';

// The sign-in-free interface behind the careers site and its embed. Nobody's token comes with these.

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /public/jobs': {
      query: Partial<Record<'q' | 'department' | 'location' | 'type' | 'tenant', string>>;
      reply: ListedOrBare<'jobs?', PublicJob>;
    };
    /** The job and its form side by side, or the job with its form inside. */
    'GET /public/jobs/:slug': { reply: PublicJob & { job?: PublicJob }; own: true };
    'POST /public/jobs/:slug/apply': { body: JobApplication; reply: { message?: string } };
  }
}
