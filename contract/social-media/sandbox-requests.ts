/**
 * Adds the pages that the local server plays in place of the social networks and a customer's
 * phone. A GET shows a page and a POST sends its form, and both reply with a file. Their `sandbox`
 * mark says that production needs no such paths.
 */
type Page = { reply: Blob; sandbox: true };

/** The social networks' own pages, and a customer's phone. */
declare module '#contract/requests.ts' {
  interface Requests {
    'GET /social-media/sandbox/consent/:token': Page;
    'POST /social-media/sandbox/consent/:token': Page & { form: { decision: 'allow' | 'deny' } };
    'GET /social-media/sandbox/accounts/:connectionId': Page & { query: { done?: 1 } };
    'POST /social-media/sandbox/accounts/:connectionId': Page & {
      form: {
        decision: 'comment' | 'dm' | 'mention' | 'lapse' | 'rate-limit' | 'unreachable' | 'refuse';
        name?: string;
        text?: string;
      };
    };
    'GET /social-media/whatsapp/sandbox/:connectionId': Page & { query: { sent?: 1 } };
    'POST /social-media/whatsapp/sandbox/:connectionId': Page & { form: { phone: string; name: string; text: string } };
    'GET /social-media/whatsapp/sandbox/:connectionId/review': Page;
    'POST /social-media/whatsapp/sandbox/:connectionId/review': Page & { form: { decision: 'APPROVED' | 'REJECTED' } };
  }
}

/**
 * Makes this file a module. With no import or export, `declare module` would declare a module of
 * its own instead of extending the table.
 */
export {};
