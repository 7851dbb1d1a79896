/*
 * Types the requests that manage loan products, applications, guarantors and collateral. Input
 * types are cut from the stored records, so a field renamed there fails to compile here instead of
 * drifting apart. The routes are then merged into the shared `Requests` interface, where the
 * method and path form the key and the entry gives the body, query, form or reply. Nothing here
 * sends a request; apart from two lists of guarantor statuses it is types alone.
 */
import type { ListedOrBare, OfTenant } from '#contract/requests.ts';
import type { PayoutMethod } from '../loans/loan.ts';
import type { Appraisal, Collateral, Guarantor, LoanApplication } from './application.ts';
import type { LoanProduct } from './product.ts';

/**
 * The id and `isActive` are left out: a product is switched on and off through its own activate
 * and deactivate routes, not by an edit.
 */
export type ProductInput = Omit<LoanProduct, 'productId' | 'isActive'>;

/**
 * `Required` removes the question marks, so a new application must name every one of these fields.
 * `groupId` can still be null, which is how a client without a group is sent.
 */
export type ApplicationInput = Required<
  Pick<
    LoanApplication,
    | 'clientId'
    | 'groupId'
    | 'productId'
    | 'requestedAmount'
    | 'requestedDuration'
    | 'requestedDurationUnit'
    | 'purposeCategory'
    | 'purpose'
  >
>;

/**
 * Status and consent are left out because they have routes of their own, so editing a guarantor's
 * details can't carry a change of either.
 */
export type GuarantorInput = Pick<
  Guarantor,
  | 'firstName'
  | 'lastName'
  | 'nationalId'
  | 'nationalIdType'
  | 'phoneNumber'
  | 'relationship'
  | 'occupation'
  | 'employer'
  | 'monthlyIncome'
  | 'collateralDescription'
  | 'collateralValue'
>;

export type CollateralInput = Pick<
  Collateral,
  'type' | 'description' | 'estimatedValue' | 'forcedSaleValue' | 'ownerName' | 'registrationNumber' | 'location'
>;

export const GUARANTOR_STATUSES = ['pending', 'confirmed', 'declined', 'released'] as const;
/**
 * Derived from the array, so a status added there joins the type too.
 */
export type GuarantorStatus = (typeof GUARANTOR_STATUSES)[number];

/** Who answers for the loan. Whoever declined or was released appears on no new paper of it. */
export const ANSWERABLE = ['pending', 'confirmed'] as const satisfies GuarantorStatus[];

/**
 * Joined to the bodies of edits, so that the reason has to travel with the change.
 */
interface Edit {
  editReason: string;
}

/**
 * Both ids are optional, so the type also accepts neither. The caller has to make sure that the
 * one it means is set.
 */
interface Secures {
  applicationId?: string;
  loanId?: string;
}

interface Payout {
  disbursedByUserId: string;
  disbursementMethod: PayoutMethod;
}

/**
 * Both the loan and its number may be missing from the reply, so read them with optional chaining.
 */
interface PaidOut {
  loan?: { loanNumber?: string };
}

/**
 * Declaration merging adds these keys to the interface that the other request files extend too. A
 * key declared twice must have the same type in both places, or compilation fails.
 */
declare module '#contract/requests.ts' {
  interface Requests {
    'POST /mf/products': { body: OfTenant & ProductInput & { createdByUserId: string }; reply: LoanProduct; own: true };
    'PUT /mf/products/:productId': { body: ProductInput & Edit; reply: LoanProduct; own: true };
    'POST /mf/products/seed': { body: OfTenant & { createdByUserId: string }; reply: { seeded?: number } };
    'PATCH /mf/products/:productId/activate': { body: {} };
    'PATCH /mf/products/:productId/deactivate': { body: {} };
    'DELETE /mf/products/:productId': {};

    'GET /mf/applications/:applicationId': { reply: LoanApplication };
    'POST /mf/applications': {
      body: OfTenant & ApplicationInput & { createdByUserId: string };
      reply: LoanApplication;
      own: true;
    };
    'PUT /mf/applications/:applicationId': {
      /**
       * Unlike a product's edit, which sends the whole input, this may send just the fields that
       * change. The reason is still required.
       */
      body: Partial<ApplicationInput> & Edit;
      reply: LoanApplication & { reopened?: boolean };
    };
    'DELETE /mf/applications/:applicationId': { body: { reason?: string } };
    'POST /mf/applications/:applicationId/submit': { body: {}; own: true };
    'POST /mf/applications/:applicationId/appraise': { body: Appraisal & Partial<Edit>; own: true };
    /** Production: the loan gets the rate, method, fees and penalties that its product has now, whenever it is paid out. */
    'POST /mf/applications/:applicationId/approve': { body: { notes?: string } };
    'POST /mf/applications/:applicationId/reject': { body: { reason: string } };
    'POST /mf/applications/:applicationId/disburse': { body: Payout; reply: PaidOut };
    'POST /mf/applications/:applicationId/mark-disbursed': {
      /**
       * Takes the day of the payout from the caller, which the plain `disburse` body has no field
       * for.
       */
      body: Payout & { disbursementDate: string };
      reply: PaidOut;
      own: true;
    };

    'GET /mf/guarantors': { query: Secures; reply: ListedOrBare<'guarantors?', Guarantor> };
    'POST /mf/guarantors': {
      /**
       * The literal type means that a guarantor can't be created as already confirmed; that takes
       * a later status change.
       */
      body: OfTenant & GuarantorInput & { applicationId: string; status: 'pending' };
      reply: Guarantor;
    };
    'PUT /mf/guarantors/:guarantorId': { body: GuarantorInput & Edit; reply: Guarantor };
    'PATCH /mf/guarantors/:guarantorId/status': { body: { status: GuarantorStatus; declineReason?: string } };
    'POST /mf/guarantors/:guarantorId/consent/record': { body: { method: 'photo' | 'signature'; evidenceUrl: string } };
    'POST /mf/guarantors/:guarantorId/consent/otp/send': { body: {}; reply: { phoneNumber?: string } };
    'POST /mf/guarantors/:guarantorId/consent/otp/verify': { body: { otp: string } };

    'GET /mf/collateral': {
      /**
       * The tenant is optional in this query, though the export below requires it.
       */
      query: Secures & Partial<OfTenant> & { clientId?: string };
      reply: ListedOrBare<'collateral?', Collateral>;
    };
    'POST /mf/collateral': {
      body: OfTenant &
        CollateralInput & {
          applicationId?: string;
          clientId?: string;
          /**
           * New collateral can be sent in with this status alone.
           */
          status: 'pending_valuation';
          photoUrls?: string[];
        };
      reply: Collateral;
    };
    /** The `photoUrls` join the stored ones. */
    'PUT /mf/collateral/:collateralId': { body: Secures & ((CollateralInput & Edit) | { photoUrls: string[] }) };
    'GET /mf/collateral/export': {
      /**
       * Swahili is the one language that can be asked for; leave `lang` out for the default.
       */
      query: OfTenant & { clientId: string; format: 'pdf' | 'csv'; lang?: 'sw' };
      reply: Blob;
    };
  }
}
