/** Levers for demos and tests, and the pages that the provider would show itself. */
declare module '#contract/requests.ts' {
  // Each entry carries `sandbox: true`, which sets these routes apart by type from the ones in the
  // other contracts.
  interface Requests {
    'GET /hosting-sandbox/panel/:pass': { reply: Blob; sandbox: true };
    'GET /hosting-sandbox/invoice/:pass': { reply: Blob; sandbox: true };
    'POST /hosting-sandbox/invoice/:pass': { form: { decision: 'pay' }; reply: Blob; sandbox: true };
    'PUT /hosting-sandbox/refusals': {
      /**
       * `recordId` is optional, so a refusal can name an action alone.
       */
      body: { refusals: { action: string; recordId?: string }[] };
      sandbox: true;
    };
    'POST /hosting-sandbox/letters': {
      body: { mailbox: string; from: string; subject?: string; bodyText?: string; bodyHtml?: string };
      reply: { uid: number };
      sandbox: true;
    };
    'POST /hosting-sandbox/password': { body: { mailbox: string; password: string }; sandbox: true };
  }
}

/**
 * Without an import or export this would not be a module, and `declare module` would then declare
 * a new one instead of extending the existing `Requests`.
 */
export {};
