/*
 * Holds the dialogs that decide on an application: approve, reject, pay out and move to Trash.
 * Each one is given the application, names it in its heading and posts to an address built from
 * its id. The payout dialog serves both a loan paid now and one paid earlier, and shows what the
 * client repays and receives. Each opener returns what `openFormDialog` gives, so that a caller
 * can wait for the outcome.
 */
import { today } from '#contract/calendar-day.ts';
import { approvalLevelFor, planOf } from '#contract/microfinance/applications/application-rules.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { PayoutMethod } from '#contract/microfinance/loans/loan.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { payoutMethods } from '#features/microfinance/terms.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { errorAndReason, lendingData, products, serverReason } from '../lending-data.ts';
import { clientInFull, ownName } from '../names.ts';
import { agreedProduct } from './terms-estimate.ts';

/**
 * Counted in characters after trimming.
 */
const SHORTEST_REASON = 3;

/**
 * Shared by the dialogs whose title does not name the application, so the number, client and
 * amount can be checked before confirming.
 */
const about = (application: LoanApplication) =>
  dotted(application.applicationNumber, clientInFull(application), formatMoney(application.requestedAmount));

/**
 * The part of the request that the calls here have in common; each call spreads it and adds its
 * own body. `as const` keeps `bare` typed as the literal true and not as any boolean.
 */
const sentFor = ({ applicationId }: LoanApplication) => ({ bare: true, params: { applicationId } }) as const;

/** A colleague would have to look at it, but its own officer may approve it, whatever the amount. */
function isOwnWithoutLimit({ createdByUserId, productId }: LoanApplication): boolean {
  // With fewer than two people there is no colleague to ask, so no warning is due. A team list
  // that is not loaded counts as empty and also gives no warning.
  if ((teamMembers.data ?? []).length < 2) return false;
  const product = products.data?.find((one) => one.productId === productId) ?? {};
  const settings = tenantSettings.data;
  // Without settings the level cannot be worked out, and an application filed by someone else is
  // not the user's own; neither gives a warning.
  if (!settings || createdByUserId !== actingUserId()) return false;
  // Asking for an infinite amount tests for a limit: any finite limit lies below it and would call
  // for a higher level. If the answer is still the loan officer, no amount goes further up. A
  // product that was not found stands in as an empty object, which leaves the settings to decide.
  return approvalLevelFor(Infinity, settings, product) === 'loan_officer';
}

/**
 * The warning about approving one's own application informs but does not block; the button works
 * the same with it or without it.
 */
export function openApproval(application: LoanApplication) {
  return openFormDialog({
    title: lang('Approve Application', 'Idhinisha Ombi'),
    description: about(application),
    size: 'small',
    submitLabel: WORDS.approve(),
    initial: { notes: '' },
    // Notes are trimmed, and notes of spaces alone become undefined, so that no blank note is
    // sent.
    submit: ({ notes }) =>
      lendingData.call('POST /mf/applications/:applicationId/approve', {
        ...sentFor(application),
        body: { notes: notes.trim() || undefined },
      }),
    success: lang('Approved!', 'Imeidhinishwa!'),
    failure: serverReason(),
    body: ({ fields }) => (
      <>
        {isOwnWithoutLimit(application) && (
          <Notice tone="warning" title={lang('You filed this application yourself', 'Uliwasilisha ombi hili mwenyewe')}>
            {lang(
              'No approval limit is set, so every loan officer may approve any amount, also of an application that they filed themselves.',
              'Hakuna kikomo cha kuidhinisha, kwa hiyo kila afisa mikopo anaweza kuidhinisha kiasi chochote, hata cha ombi aliloliwasilisha mwenyewe.',
            )}
          </Notice>
        )}
        <TextAreaField
          label={lang('Notes (optional)', 'Maelezo (hiari)')}
          hint={lang(
            `Approved as you (${ownName()}). Your role decides the approval level.`,
            `Unaidhinisha kama wewe (${ownName()}). Nafasi yako ndiyo inayoamua ngazi ya idhini.`,
          )}
          field={fields.notes}
        />
      </>
    ),
  });
}

/**
 * Unlike the other notes and reasons in these dialogs, this reason is mandatory, and its label
 * tells the user that the client will see it.
 */
export function openRejection(application: LoanApplication) {
  return openFormDialog({
    title: lang('Reject application ', 'Kataa ombi ') + application.applicationNumber,
    size: 'small',
    danger: true,
    submitLabel: WORDS.reject(),
    initial: { reason: '' },
    // A message stops the form and false lets it pass. The text "no " trims to 2 characters and is
    // refused, while "bad" has 3 and is accepted.
    validate: ({ reason }) => ({
      reason: reason.trim().length < SHORTEST_REASON && lang('Enter the reason.', 'Andika sababu.'),
    }),
    submit: (body) =>
      lendingData.call('POST /mf/applications/:applicationId/reject', { ...sentFor(application), body }),
    success: lang('Application rejected.', 'Ombi limekataliwa.'),
    failure: serverReason(),
    body: ({ fields }) => (
      <TextAreaField
        label={lang('Reason (shared with the client)', 'Sababu (atajulishwa mteja)')}
        hint={lang(`Recorded as you (${ownName()}).`, `Inarekodiwa kama wewe (${ownName()}).`)}
        required
        field={fields.reason}
      />
    ),
  });
}

/**
 * Nothing is shown until the product is found, since the plan cannot be made without it. The fee
 * is the gap between the amounts: 600 requested and 588 received shows 12 as withheld. The agreed
 * terms are laid over the product first, so later changes to the product do not alter the figures
 * of an approved loan.
 */
function PayoutFigures({ application }: { application: LoanApplication }) {
  const product = products.data?.find(({ productId }) => productId === application.productId);
  if (!product) return null;
  const { received, installments, installmentAmount } = planOf(agreedProduct(product, application), application);
  return (
    <Facts
      layout="rows"
      facts={[
        { label: lang('Repays', 'Marejesho'), value: `${installments.length} × ${formatMoney(installmentAmount)}` },
        { label: lang('Fee withheld', 'Ada inayokatwa'), value: formatMoney(application.requestedAmount - received) },
        { label: lang('Client receives', 'Mteja anapokea'), value: formatMoney(received), strong: true },
      ]}
    />
  );
}

/** `earlier` is for money that was already handed over, which also asks when. */
export function openPayout(application: LoanApplication, { earlier = false } = {}) {
  // The date is always part of the form values, although its field appears only for an earlier
  // payout. The written type keeps the method open to the other payout methods, where 'cash' alone
  // would be inferred as a plain string.
  const initial: { disbursementMethod: PayoutMethod; disbursementDate: string } = {
    disbursementMethod: 'cash',
    disbursementDate: today(),
  };
  return openFormDialog({
    title: earlier ? lang('Already disbursed', 'Tayari imetolewa') : lang('Disburse Loan', 'Toa Mkopo'),
    description: about(application),
    size: 'small',
    submitLabel: earlier ? WORDS.save() : lang('Disburse', 'Toa Mkopo'),
    initial,
    // The two cases go to different addresses. The date is added only for an earlier payout; for
    // an ordinary one it is left out, so the value prepared in the form never reaches the request.
    submit({ disbursementMethod, disbursementDate }) {
      const body = { disbursedByUserId: actingUserId(), disbursementMethod };
      return earlier
        ? lendingData.call('POST /mf/applications/:applicationId/mark-disbursed', {
            ...sentFor(application),
            body: { ...body, disbursementDate },
          })
        : lendingData.call('POST /mf/applications/:applicationId/disburse', { ...sentFor(application), body });
    },
    // The loan can be missing from the answer, in which case the message ends without a number.
    success: ({ loan }) => lang('Loan disbursed! Number: ', 'Mkopo umetolewa! Namba: ') + (loan?.loanNumber ?? ''),
    failure: serverReason(),
    // The date may be today at the latest, since this path is for money that has already left. It
    // matters beyond the record, because the repayment schedule counts from it.
    body: ({ fields }) => (
      <>
        <SelectField
          label={lang('Disbursement Method', 'Njia ya Utoaji')}
          options={payoutMethods.options()}
          field={fields.disbursementMethod}
        />
        {earlier && (
          <DateField
            label={lang('Paid out on', 'Ilitolewa tarehe')}
            hint={lang('The repayment schedule starts from this day.', 'Ratiba ya marejesho inaanza siku hii.')}
            required
            max={today()}
            field={fields.disbursementDate}
          />
        )}
        <PayoutFigures application={application} />
      </>
    ),
  });
}

/**
 * The result must be returned: `corrections` in next-steps.ts waits for it and runs its
 * `onDeleted` only when it is truthy.
 */
export function openDeletion(application: LoanApplication) {
  return openFormDialog({
    title: lang('Send this application to Trash?', 'Tuma ombi hili kwenye Tupio?'),
    description: about(application),
    size: 'small',
    danger: true,
    submitLabel: lang('Move to Trash', 'Tuma kwenye Tupio'),
    initial: { reason: '' },
    // A reason of spaces alone is sent as undefined, the same as one left empty.
    submit: ({ reason }) =>
      lendingData.call('DELETE /mf/applications/:applicationId', {
        ...sentFor(application),
        body: { reason: reason.trim() || undefined },
      }),
    success: lang('Application moved to Trash.', 'Ombi limehamishiwa Tupio.'),
    failure: errorAndReason(),
    body: ({ fields }) => <TextField label={lang('Reason (optional)', 'Sababu (hiari)')} field={fields.reason} />,
  });
}
