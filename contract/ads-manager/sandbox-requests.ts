/**
 * Types the sandbox's pages, which all reply with a `Blob` and are marked `sandbox`.
 */
type Page = { reply: Blob; sandbox: true };

/** The advertising platforms' own pages. */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /ads-manager/sandbox/consent/:token': Page;
    'POST /ads-manager/sandbox/consent/:token': Page & { form: { decision: 'allow' | 'deny' } };
    'GET /ads-manager/sandbox/platform/:connectionId': Page;
    'POST /ads-manager/sandbox/platform/:connectionId': Page & {
      form: { decision: 'play' | 'lead' | 'unpaid' | 'paid'; name?: string; phone?: string };
    };
    'GET /ads-manager/sandbox-pictures/:name': Page;
  }
}

/**
 * With no import above, this is what makes the file a module, so that `declare module` extends
 * `Requests` instead of declaring it anew.
 */
export {};
