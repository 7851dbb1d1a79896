/*
 * Types the calls of the borrowers' portal, with those by which an office sets a password, opens a
 * client's portal or gets the sign-up link. They merge into the shared `Requests` interface and
 * have no effect at run time. Login, a change of provider, single sign-on, registration and a
 * password reset all reply with the same `PortalLoginResult`, so one handler can take the outcome
 * of each. The calls after them, from `me` on, name no tenant and no client in their types.
 */
import type { OfTenant } from '#contract/requests.ts';
import type { LoanProduct } from '../applications/product.ts';
import type { CreditStanding } from '../reports/credit-report.ts';
import type {
  Borrower,
  BorrowerApplication,
  BorrowerDashboard,
  BorrowerInstallment,
  BorrowerLoan,
  BorrowerPayment,
  InstallmentReply,
  KycInput,
  PortalLoginResult,
  ReportsOverview,
} from './borrower-portal.ts';

/** The alias of the page's address, else the lender of the last sign-in. */
export interface LenderChoice {
  /**
   * Both fields are optional, so the compiler does not notice a body that names no lender at all.
   */
  tenantAlias?: string;
  tenantId?: string;
}

/**
 * The body is flat: the personal details of `KycInput` stand beside the password and the consents,
 * not in an object of their own.
 */
interface Registration extends KycInput {
  /** The link's token, else its alias. */
  signupToken?: string;
  signupAlias?: string;
  password: string;
  /**
   * The literal type `true` makes this consent a condition: a form's plain `boolean` does not
   * compile until it has been checked. The consent below may be `false`, but it has to be stated.
   */
  dataPrivacyConsentGiven: true;
  crbConsentGiven: boolean;
}

/**
 * The fields are picked from `LoanProduct`, so their types follow it. The last two are made
 * optional on top of that, and a reader has to cope with a product that comes without its
 * `durationUnit` or `interestMethod`.
 */
export type OfferedProduct = Pick<
  LoanProduct,
  | 'productId'
  | 'name'
  | 'minAmount'
  | 'maxAmount'
  | 'minDuration'
  | 'maxDuration'
  | 'interestRatePerAnnum'
  | 'repaymentFrequency'
  | 'processingFeeType'
  | 'processingFeeValue'
  | 'feeCollectionMethod'
> &
  Partial<Pick<LoanProduct, 'durationUnit' | 'interestMethod'>>;

/**
 * Parts of a path that start with a colon are placeholders, such as `:loanId`; they are not
 * repeated in the body or the query.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'POST /mf/client-portal/set-password': { body: OfTenant & { clientId: string; password: string } };
    'POST /mf/client-portal/impersonate': { body: OfTenant & { clientId: string }; reply: { token?: string } };
    'GET /mf/client-portal/signup-link': { query: OfTenant; reply: { url?: string } };

    'POST /mf/client-portal/login': {
      body: LenderChoice & { phone: string; password: string };
      /**
       * A good password does not yet mean a session. When `requiresProviderSelection` is set there
       * is no `token`, and the `switchToken` of this reply goes to `switch-provider` with the
       * tenant that the borrower picks.
       */
      reply: PortalLoginResult;
    };
    'POST /mf/client-portal/switch-provider': { body: OfTenant & { switchToken: string }; reply: PortalLoginResult };
    'POST /mf/client-portal/consume-sso': { body: { code: string }; reply: PortalLoginResult };
    'GET /mf/client-portal/signup-info': {
      /**
       * A sign-up link is known by its token or by its alias, the same two that `Registration`
       * carries as `signupToken` and `signupAlias`.
       */
      query: { token?: string; alias?: string };
      reply: { institutionName?: string };
    };
    'POST /mf/client-portal/register': { body: Registration; reply: PortalLoginResult };
    /** Production: a phone that several clients of the lender have gets no code. The SMS says that the office sets the password. */
    'POST /mf/client-portal/forgot-password': { body: LenderChoice & { phone: string } };
    'POST /mf/client-portal/reset-password': {
      /**
       * The lender and the phone are sent again with the code, since `forgot-password` declares no
       * reply that could stand for them.
       */
      body: LenderChoice & { phone: string; otp: string; newPassword: string };
      reply: PortalLoginResult;
    };

    'GET /mf/client-portal/me': { reply: Borrower & { client?: Borrower } };
    /** Where the local server's `photoUrl` points. */
    'GET /mf/client-portal/photo/:fileName': { reply: Blob; own: true };
    'PUT /mf/client-portal/kyc': { body: KycInput & { crbConsentGiven: boolean }; reply: Borrower };
    'POST /mf/client-portal/change-password': { body: { currentPassword: string; newPassword: string } };

    'GET /mf/client-portal/dashboard': { reply: BorrowerDashboard };
    'GET /mf/client-portal/loans': { reply: { loans?: BorrowerLoan[]; items?: BorrowerLoan[] } };
    'GET /mf/client-portal/loans/:loanId/schedule': {
      /**
       * The list may come under any of three names, and the type allows none of them to be there.
       * A reader has to try each, and then settle the double names within an `InstallmentReply`.
       */
      reply: Partial<Record<'schedule' | 'installments' | 'items', InstallmentReply[]>>;
    };
    'GET /mf/client-portal/payments': { reply: { payments?: BorrowerPayment[]; items?: BorrowerPayment[] } };
    'POST /mf/client-portal/payment-link': {
      body: { loanId: string };
      /**
       * Either address may be absent, so a caller needs a fallback from one to the other and an
       * answer for when both are missing.
       */
      reply: { paymentLink?: string; shortUrl?: string };
    };
    'GET /mf/client-portal/products': { reply: { products?: OfferedProduct[] } };
    /** The `duration` counts in the product's own unit. */
    'POST /mf/client-portal/apply': {
      body: { productId: string; requestedAmount: number; duration: number; purpose: string };
      reply: Pick<BorrowerApplication, 'applicationNumber' | 'status'>;
    };

    'GET /mf/client-portal/credit-report': { reply: CreditStanding };
    'GET /mf/client-portal/credit-report/pdf': { query: { lang?: 'sw' }; reply: Blob };
    'GET /mf/client-portal/reports/overview': { reply: ReportsOverview };
    'GET /mf/client-portal/reports/loans/:loanId': {
      /**
       * Here the schedule has one fixed name and full instalments, unlike the reply of
       * `loans/:loanId/schedule`. The loan is still partial: even its `loanId` may be absent.
       */
      reply: { loan: Partial<BorrowerLoan>; schedule: BorrowerInstallment[] };
    };
    /** Each is a whole HTML document. */
    'GET /mf/client-portal/reports/loans/:loanId/statement': { reply: Blob };
    'GET /mf/client-portal/reports/loans/:loanId/schedule-print': { reply: Blob };
  }
}
