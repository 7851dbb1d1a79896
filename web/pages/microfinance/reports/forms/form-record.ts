/*
 * Loads and merges what a form needs to know about one client and, if asked, one loan.
 * `loadFormRecord` runs `loadClient` and `loadLoan` side by side on top of report data that the
 * caller has already loaded, then fetches the photo and picks the application. Failures come back
 * as a `Result` instead of being thrown by this code. Photos and the repayment schedule may fail
 * without stopping the form, whereas the profile, the loan, the guarantors and the collateral may
 * not.
 */
import { inOrder } from '#contract/in-order.ts';
import { ANSWERABLE } from '#contract/microfinance/applications/application-requests.ts';
import type { Collateral, Guarantor, LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { FullProfile } from '#contract/microfinance/clients/client-profile.ts';
import { withUsualKeys } from '#contract/microfinance/clients/client.ts';
import type { FiledDocument } from '#contract/microfinance/office/filed-document.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { pictureData } from '../../files/stored-file.tsx';
import { lendingData } from '../../lending-data.ts';
import type { ReportClient, ReportData, ReportLoan } from '../report-records.ts';

/** A client with all that is on file about them. */
export interface FormClient extends ReportClient, Omit<FullProfile, 'client'> {
  employer?: string;
  idDocuments: FiledDocument[];
  allDocuments: FiledDocument[];
}

/** Some servers keep the appraisal and the decision on the loan, others on its application. */
export interface FormLoan
  extends ReportLoan, Pick<LoanApplication, 'recommendedAmount' | 'officerRecommendation' | 'riskGrade'> {
  application?: LoanApplication | undefined;
  approvalDecision?: string;
  approvalConditions?: string;
  guarantors: Guarantor[];
  collaterals: (Collateral & { marketValue?: number })[];
}

export interface FormRecord {
  data: ReportData;
  client: FormClient;
  /**
   * Null when the form was asked for without a loan id.
   */
  loan: FormLoan | null;
  /** The loan's own, else the client's latest. */
  application: LoanApplication | undefined;
  /** The client's photo as an address that paper can show. */
  photo: string;
}

/**
 * The application the loan points to wins. Failing that, the client's applications are narrowed to
 * those for the loan's product or with no product, and the newest is taken. Without a loan the
 * product does not matter. The result is undefined when the client has none.
 */
function applicationFor({ applications }: ReportData, clientId: string, loan: ReportLoan | null) {
  // An application without either date counts as the empty string, so the comparison still has
  // text to work on.
  const filedOn = ({ createdAt, submittedAt }: LoanApplication) => createdAt || submittedAt || '';
  return (
    applications.find(({ applicationId }) => applicationId === loan?.applicationId) ??
    applications
      .filter((one) => one.clientId === clientId && (!one.productId || !loan || one.productId === loan.productId))
      .sort((first, second) => inOrder(filedOn(second), filedOn(first)))[0]
  );
}

/**
 * Fills the flat next-of-kin fields from the first entry of the list. Each field is decided on its
 * own and an empty string counts as missing, so a stored name can stand beside a phone number
 * taken from the list.
 */
function withNextOfKin(client: FormClient): FormClient {
  const [kin] = client.nextOfKin ?? [];
  if (!kin) return client;
  return {
    ...client,
    nextOfKinName: client.nextOfKinName || [kin.firstName, kin.lastName].filter(Boolean).join(' '),
    nextOfKinRelationship: client.nextOfKinRelationship || kin.relationship,
    nextOfKinPhone: client.nextOfKinPhone || kin.phone || kin.phoneNumber,
    nextOfKinAddress: client.nextOfKinAddress || kin.address,
    nextOfKinId: client.nextOfKinId || kin.nationalId,
  };
}

/**
 * Zero and false count as filled. Only null, undefined and the empty string leave room for the
 * profile's value.
 */
const isFilled = ([, value]: [string, unknown]) => value != null && value !== '';

/** A form is made without the photos when they fail, but never without the profile: it would deny assets and debts. */
async function loadClient(data: ReportData, clientId: string): Promise<Result<FormClient>> {
  const about = { bare: true, params: { clientId } } as const;
  const [profile, photos] = await Promise.all([
    lendingData.call('GET /mf/clients/:clientId/full-profile', about),
    lendingData.call('GET /mf/clients/:clientId/photos', about),
  ]);
  // Failed photos become an empty object: there are then no identity documents, `allDocuments`
  // falls back to the documents of the profile, and the photo to the client's own `photoUrl`.
  const { profilePhoto, idDocuments = [], allDocuments } = photos.ok ? photos.data : {};
  return mapResult(profile, ({ client: stored, ...lists }) => {
    // The profile fills only what the list of clients leaves empty.
    const listed = Object.fromEntries(Object.entries(data.client(clientId) ?? {}).filter(isFilled));
    // The later spread wins. Empty entries were removed from `listed` first, because they would
    // otherwise overwrite good values from the profile.
    const client = { ...withUsualKeys(stored), ...listed };
    const files = { idDocuments, allDocuments: allDocuments ?? lists.documents ?? [] };
    // The next of kin are worked out last, on the merged record, so that a list from either source
    // is seen.
    return withNextOfKin({ ...client, ...lists, ...files, photoUrl: profilePhoto || client.photoUrl });
  });
}

async function loadLoan(data: ReportData, clientId: string, loanId: string): Promise<Result<FormLoan>> {
  const about = { bare: true, params: { loanId } } as const;
  const securing = { bare: true, query: { loanId } } as const;
  // A loan already present in the report data is used as it is, which saves a request.
  const held = data.loan(loanId);
  const [found, lines, guarantors, collaterals] = await Promise.all([
    held ? succeed(held) : lendingData.call('GET /mf/loans/:loanId', about),
    lendingData.call('GET /mf/loans/:loanId/schedule', about),
    lendingData.rows('GET /mf/guarantors', 'guarantors?', securing),
    lendingData.rows('GET /mf/collateral', 'collateral?', securing),
  ]);
  // Guarantors and collateral must load as well, since an empty table would read as if the loan
  // had none. The schedule is not checked here because the loan may carry its own.
  if (!found.ok) return found;
  if (!guarantors.ok) return guarantors;
  if (!collaterals.ok) return collaterals;

  // The reply may be the loan itself or an object that wraps it under `loan`.
  const loan = 'loan' in found.data ? found.data.loan : found.data;
  const listed = lines.ok ? lines.data : {};
  // The schedule is accepted as a bare array, or under `schedule` or `lines`; if the request
  // failed or has neither, the loan's own schedule stays. Guarantors are kept only with a status
  // listed in `ANSWERABLE`, so the others never reach the printed form.
  return succeed({
    ...loan,
    application: applicationFor(data, clientId, loan),
    schedule: Array.isArray(listed) ? listed : (listed.schedule ?? listed.lines ?? loan.schedule),
    guarantors: guarantors.data.filter(({ status }) => ANSWERABLE.some((one) => one === status)),
    collaterals: collaterals.data,
  });
}

export async function loadFormRecord(data: ReportData, clientId: string, loanId?: string): Promise<Result<FormRecord>> {
  const [client, loan] = await Promise.all([
    loadClient(data, clientId),
    loanId ? loadLoan(data, clientId, loanId) : succeed(null),
  ]);
  if (!client.ok) return client;
  if (!loan.ok) return loan;
  // This has to wait for the client, because the address of the photo comes out of the merged
  // record.
  const photo = await pictureData(client.data.photoUrl);
  return succeed({
    data,
    client: client.data,
    loan: loan.data,
    application: applicationFor(data, clientId, loan.data),
    photo,
  });
}
