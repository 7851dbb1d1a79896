import type { EmailVerdict, Registration } from './registration.ts';
import type { SessionReply } from './session.ts';
import type { CodeSent, CodeVerified } from './sign-in.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    /** Any answer shows that the way to the server is open. `_` is the time, so that no cache answers. */
    'GET /auth/health': { query: { _: number } };

    /**
     * The three steps of a sign-in come with the proof headers of an installed app.
     *
     * Production: here, in every other sign-in and wherever a password is changed, five wrong tries or requested codes
     * within ten minutes make their sender wait. They are counted for the account together with the network address of
     * the connection, so nobody can lock another person out, and a right answer clears them. The refusal is a 429 whose
     * `message` says how long to wait. Far more tries at one account leave each further address fewer.
     */
    'POST /auth/app-otp/start': { body: { identifier: string }; reply: CodeSent };
    'POST /auth/app-otp/verify': {
      body: { challengeId: string; code: string; preferredModule?: 'solvane' | 'pos' };
      reply: CodeVerified;
    };
    /** Opens the chosen one of several companies. */
    'POST /auth/app-otp/select': {
      body: { selectionToken: string; tenantId: string };
      reply: SessionReply;
      own: true;
    };

    'GET /auth/validate-email': { query: { email: string }; reply: Partial<EmailVerdict> };
    'POST /auth/register': { body: Registration; reply: SessionReply };

    'POST /auth/forgot-password': { body: { email: string } };
    /** `token` comes from the link that `forgot-password` has e-mailed. */
    'POST /auth/reset-password': { body: { token: string; password: string }; own: true };
  }
}
