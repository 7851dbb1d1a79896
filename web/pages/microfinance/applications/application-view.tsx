/*
 * Opens one application in a drawer and shows its request, terms, appraisal, guarantors and
 * collateral. `viewApplication` needs no more than the id: the drawer loads the record itself, and
 * `describe` turns that record into the heading, the badge, the actions and the single tab.
 * `ApplicationFile` lays out the tab and decides which notices apply, while `Request` fills in the
 * facts. Names of groups, products, clients and staff are looked up in data that is loaded apart
 * from the application, so parts can be absent until it is there.
 */
import { isClosed } from '#contract/microfinance/applications/application-rules.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { approvalLevels, termInWords, purposes, statusLook } from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { applicationHistoryAction } from '../audit/history-action.ts';
import { groups, lendingData, products } from '../lending-data.ts';
import { branchName, clientName, clientNumbers, clientsById, productName, staffName } from '../names.ts';
import { CollateralCard } from '../security/collateral-card.tsx';
import { GuarantorsCard } from '../security/guarantors-card.tsx';
import { AppraisalFacts } from './appraisal.tsx';
import { corrections, nextSteps } from './next-steps.ts';
import { SignedFormLink, useSignedForm } from './signed-form.tsx';
import { agreedProduct, repaymentEstimate, securityHint, termsLine } from './terms-estimate.ts';

/**
 * Joins who and when into one text. Without a user id no name is looked up, and the first part is
 * passed on empty.
 */
const signedBy = (userId: string | undefined, moment: string | undefined) =>
  dotted(userId && staffName(userId), formatCalendarDate(moment));

/**
 * Entries that do not apply are left in the list as false or undefined, and `Facts` takes them
 * that way. The approval fact depends on `approvedAt` and not on the status, so it also stays
 * after the loan was disbursed.
 */
function Request({ application }: { application: LoanApplication }) {
  const { requestedDuration, requestedDurationUnit = 'months', groupId, purposeCategory, approvedAt } = application;
  // This is a hook, so it has to run on each render, before any condition.
  const signedForm = useSignedForm(application.applicationId);
  // The fact is left out for an application without a group, and also while the groups are not
  // loaded or do not contain the id.
  const group = groupId ? groups.data?.find((one) => one.groupId === groupId) : undefined;
  return (
    <Facts
      facts={[
        { label: WORDS.amount(), value: formatMoney(application.requestedAmount) },
        {
          label: lang('Duration', 'Muda'),
          value: termInWords(requestedDuration, requestedDurationUnit),
        },
        { label: WORDS.product(), value: productName(application) },
        {
          label: lang('Approval level', 'Ngazi ya idhini'),
          value: approvalLevels.label(application.requiredApprovalLevel),
        },
        { label: WORDS.branch(), value: branchName(application.branchId) },
        group && { label: lang('Group', 'Kikundi'), value: group.groupName },
        { label: lang('Filed', 'Liliwasilishwa'), value: signedBy(application.createdByUserId, application.createdAt) },
        approvedAt !== undefined && {
          label: statusLook('approved').label,
          value: signedBy(application.approvedByUserId, approvedAt),
        },
        signedForm && { label: lang('Signed form', 'Fomu iliyosainiwa'), value: <SignedFormLink {...signedForm} /> },
        {
          label: lang('Purpose', 'Lengo'),
          value: dotted(purposeCategory && purposes.label(purposeCategory), application.purpose),
          wide: true,
        },
        Boolean(application.decisionNotes) && {
          label: lang('Decision notes', 'Maelezo ya uamuzi'),
          value: application.decisionNotes,
          wide: true,
        },
      ]}
    />
  );
}

/**
 * What went wrong comes first, then the request, the expected repayment, the appraisal and the
 * security. The appraisal card depends on `appraisedAt`, so it remains visible when the status has
 * moved past appraised.
 */
function ApplicationFile({ application }: { application: LoanApplication }) {
  const { applicationId, rejectionReason, appraisedAt } = application;
  // The list is limited to this application by the query. It is requested here and handed to the
  // collateral card as its source.
  const pledged = lendingData.useList('GET /mf/collateral', 'collateral?', { bare: true, query: { applicationId } });
  // The product may have changed since a closed application was decided.
  const offered = isClosed(application)
    ? undefined
    : products.data?.find(({ productId }) => productId === application.productId);
  // Terms that were agreed for the application take the place of the product's current ones. For a
  // closed application, or a product that is not found, this is undefined and the whole estimate
  // notice disappears.
  const product = offered && agreedProduct(offered, application);
  return (
    <>
      {rejectionReason && (
        <Notice tone="warning" title={dotted(statusLook('rejected').label, formatCalendarDate(application.rejectedAt))}>
          {rejectionReason}
        </Notice>
      )}
      <Request application={application} />
      {product && (
        <Notice title={repaymentEstimate(product, application)}>
          <div>{termsLine(product)}</div>
          {(product.requiresCollateral || product.requiresGuarantor) && securityHint(product)}
        </Notice>
      )}
      {appraisedAt && (
        <Card title={lang('Appraisal', 'Tathmini')} description={signedBy(application.appraisedByUserId, appraisedAt)}>
          <AppraisalFacts application={application} />
        </Card>
      )}
      <GuarantorsCard applicationId={applicationId} />
      <CollateralCard source={pledged} holder={{ applicationId }} />
    </>
  );
}

/**
 * Callers may pass a full row from the list, but its other fields are ignored, so the drawer does
 * not depend on how old that row is.
 */
export function viewApplication({ applicationId }: Pick<LoanApplication, 'applicationId'>): void {
  const kind = lang('Loan application', 'Ombi la mkopo');
  // `close` goes to `corrections` as its `onDeleted`, so the drawer shuts after the application
  // went to Trash and stays open when the deletion was cancelled. The list has nothing to close
  // and passes no such callback.
  void openDialog((close) => (
    <RecordDrawer
      source={lendingData.useResource('GET /mf/applications/:applicationId', { bare: true, params: { applicationId } })}
      kind={kind}
      describe={(application) => ({
        name: clientName(application),
        description: dotted(
          kind,
          application.applicationNumber,
          clientNumbers(clientsById.value.get(application.clientId)),
        ),
        badge: statusLook(application.status),
        actions: [...nextSteps(application), applicationHistoryAction(application), ...corrections(application, close)],
        tabs: [{ id: 'file', label: kind, content: <ApplicationFile application={application} /> }],
      })}
    />
  ));
}
