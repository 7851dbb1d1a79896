/*
 * Lists a project's variations, raises new ones through a form, and lets a permitted user approve
 * or reject them. Approval is sent at once, while rejection goes through the dialog shared with
 * claims. The user's approval limit is used twice before a request, in the notice above the list
 * and to disable the approve button, and a refusal by the server is worded with the limit it sends
 * back.
 */
import { awaitsDecision, type CostCode, exceedsLimit, type Variation } from '#contract/teamwork/project-money.ts';
import type { Project } from '#contract/teamwork/project.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { figureColumn, money } from '../project-columns.tsx';
import { approvalLimit, may } from '../project-data.ts';
import { FormNote, given, refusedAs } from '../project-forms.tsx';
import { ProjectScreen } from '../project-screen.tsx';
import { TITLES } from '../project-sections.ts';
import { costCodeOptions, costCodes, decisions, PROJECT_WORDS } from '../project-terms.ts';
import { openRejection } from './claim-dialogs.tsx';

/**
 * A null value means the amount is still blank, which is different from 0. An empty cost code
 * means that none has been chosen.
 */
interface Values {
  reference: string;
  description: string;
  value: number | null;
  costCode: CostCode | '';
}

/**
 * The text is looked up on each call, and the dialog title and the main action share it so that
 * they match.
 */
const newVariation = () => lang('New variation', 'Badiliko jipya');

/**
 * The missing-value message is prepared once because both the field check and the submit step use
 * it.
 */
export function newVariationModal(project: Project): void {
  const needsValue = lang('A variation needs a value.', 'Badiliko linahitaji thamani.');
  void openFormDialog<Values, unknown>({
    title: newVariation(),
    initial: { reference: '', description: '', value: null, costCode: '' },
    // Returning a string reports a problem without sending anything; returning the call sends the
    // variation.
    submit({ reference, description, value, costCode }) {
      // This test also narrows the type from number or null to number for the request body. It
      // compares with null and not with truthiness, so 0 and negative amounts such as -50,000 go
      // through.
      if (value === null) return needsValue;
      // Only the two optional entries, reference and cost code, pass through given. Description
      // and value are sent as entered.
      return companyData.call('POST /teamwork/projects/:projectId/variations', {
        params: project,
        body: { description, value, reference: given(reference), costCode: given(costCode) },
      });
    },
    // Gives the message while the amount is null and false once it is filled in, so the error sits
    // on the value field itself.
    validate: ({ value }) => ({ value: value === null && needsValue }),
    success: lang('Variation raised for approval.', 'Badiliko limewasilishwa kwa idhini.'),
    failure: refusedAs(lang('Could not raise the variation', 'Imeshindwa kuwasilisha badiliko')),
    // The amount field is signed because an omission is entered as a negative value, and nullable
    // to match the null that the form starts with.
    body: ({ fields }) => (
      <>
        <TextAreaField
          id="pmvDesc"
          field={fields.description}
          label={WORDS.description()}
          required={lang('A variation needs a description.', 'Badiliko linahitaji maelezo.')}
          rows={3}
          wide
          autoFocus
        />
        <MoneyField
          id="pmvValue"
          field={fields.value}
          label={PROJECT_WORDS.value()}
          placeholder={lang('negative for an omission', 'hasi kwa kazi inayoondolewa')}
          signed
          nullable
        />
        <SelectField
          id="pmvCostCode"
          field={fields.costCode}
          label={PROJECT_WORDS.costCode()}
          options={costCodeOptions()}
        />
        <TextField
          id="pmvRef"
          field={fields.reference}
          label={WORDS.reference()}
          placeholder={lang('auto if blank', 'hujazwa yenyewe')}
          maxLength={80}
        />
        <FormNote>
          {lang(
            'Raising a variation never approves it, whoever raises it. Approval is a separate step with its own limit.',
            'Kuwasilisha badiliko si kuliidhinisha. Idhini ni hatua tofauti yenye kikomo chake.',
          )}
        </FormNote>
      </>
    ),
  });
}

/**
 * Turns a failed approval into text. The limit error gets its own sentence with the figure from
 * the reply; other failures use the common wording.
 */
function approvalFailure(failure: Failure): string {
  // The limit is read before the error code is known, but the result is used only in the branch
  // for the limit error.
  const limit = money(Number(failure.data.approvalLimitTzs));
  return failure.data.error === 'variation_exceeds_approval_limit'
    ? lang(
        `That variation is above your approval limit of ${limit} TZS.`,
        `Badiliko hilo linazidi kikomo chako cha TZS ${limit}.`,
      )
    : failureText(failure, refusedAs(lang('Could not approve', 'Imeshindwa kuidhinisha')));
}

/**
 * Chooses between two routes. Approval runs straight away with a success message; rejection opens
 * a dialog that collects the body first. The effect text matters only for a rejection and is
 * ignored when approving.
 */
export function decideVariation(variationId: string, decision: 'approve' | 'reject', effect?: string) {
  const params = { variationId };
  if (decision !== 'approve') {
    return openRejection(
      lang('Reject this variation', 'Kataa badiliko hili'),
      (body) => companyData.call('POST /teamwork/variations/:variationId/reject', { params, body }),
      effect,
    );
  }
  // The failure handler is a function here, because the wording depends on which error the server
  // returned.
  return runRequest({
    request: () => companyData.call('POST /teamwork/variations/:variationId/approve', { params }),
    success: lang('Approved.', 'Limeidhinishwa.'),
    failure: approvalFailure,
  });
}

/**
 * Gives the row actions for one variation. A rejected variation is final on this screen, so it
 * gets none, and neither does a user without the approval permission, which covers rejecting as
 * well.
 */
function decisionsOn(variation: Variation) {
  if (variation.status === 'rejected' || !may('approveVariation')) return [];
  // A variation above the limit keeps its approve button, disabled and with a hint, so the user
  // can see why it is out of reach. Rejecting is not bound by the limit.
  const isAboveLimit = exceedsLimit(variation.value, approvalLimit.value);
  const sum = money(variation.value);
  // The wording assumes an earlier approval. That fits because rejected rows have already
  // returned, and the text is passed on only when the row no longer awaits a decision.
  const effect = lang(
    `It was approved. ${sum} TZS no longer counts towards the project’s changes.`,
    `Liliidhinishwa. TZS ${sum} haitahesabiwa tena kwenye mabadiliko ya mradi.`,
  );
  return [
    awaitsDecision(variation) && {
      label: WORDS.approve(),
      disabled: isAboveLimit,
      hint: isAboveLimit ? lang('Above your approval limit', 'Linazidi kikomo chako') : undefined,
      run: () => decideVariation(variation.variationId, 'approve'),
    },
    {
      label: WORDS.reject(),
      danger: true,
      // A variation still waiting has not counted towards anything yet, so its rejection carries
      // no effect text.
      run: () => decideVariation(variation.variationId, 'reject', awaitsDecision(variation) ? undefined : effect),
    },
  ];
}

/**
 * Draws up to two notices above the list: one states the user's own limit, the other says that
 * approving belongs to a different role.
 */
function Variations({ project: { projectId } }: { project: Project }) {
  const listed = companyData.useResource('GET /teamwork/projects/:projectId/variations', { params: { projectId } });
  // The limit is formatted on every render but shown only when it is above zero, so a limit of 0
  // produces no notice.
  const limit = money(approvalLimit.value);
  // True only when the user cannot approve and at least one loaded variation awaits a decision.
  // While loading, the optional chain gives undefined and the notice stays hidden.
  const waitsForOthers = !may('approveVariation') && listed.data?.variations.some(awaitsDecision);
  // The approved total is taken from the response, not added up from the rows, and appears only
  // once there is data.
  return (
    <>
      {approvalLimit.value > 0 && (
        <Notice>
          {lang(
            `Your approval limit is ${limit} TZS. Anything above that needs someone with a higher limit.`,
            `Kikomo chako cha idhini ni TZS ${limit}. Zaidi ya hapo inahitaji mwenye kikomo kikubwa.`,
          )}
        </Notice>
      )}
      {waitsForOthers && (
        <Notice>
          {lang('Approving a variation is not part of your role', 'Kuidhinisha badiliko si sehemu ya jukumu lako')}
        </Notice>
      )}
      <RecordList<Variation>
        source={partOf(listed, ({ variations }) => variations)}
        rowKey={(variation) => variation.variationId}
        actions={
          listed.data && (
            <Text strong>{`${lang('Approved', 'Yaliyoidhinishwa')}: ${money(listed.data.approvedTotal)} TZS`}</Text>
          )
        }
        empty={lang('No variations raised.', 'Hakuna mabadiliko yaliyowasilishwa.')}
        failed={lang('Variations could not be loaded.', 'Mabadiliko hayakupakiwa.')}
        rowActions={decisionsOn}
        columns={[
          textColumn(lang('Ref', 'Namba'), (variation) => variation.reference, { nowrap: true }),
          textColumn(WORDS.description(), (variation) => variation.description, {
            phone: 'title',
            // The stored reason is shown as the detail beneath the description, so it needs no
            // column of its own.
            detail: (variation) => variation.reason,
          }),
          badgeColumn(WORDS.status(), (variation) => decisions.look(variation.status)),
          figureColumn(PROJECT_WORDS.value(), (variation) => variation.value, {
            // Omissions stand out in the danger tone: -250,000 is marked, while 0 and 250,000 give
            // false and keep the normal look.
            tone: ({ value }) => value < 0 && 'danger',
          }),
          textColumn(PROJECT_WORDS.costCode(), (variation) => costCodes.label(variation.costCode), { phone: 'hidden' }),
          dateColumn(lang('Raised', 'Tarehe'), (variation) => variation.raisedAt),
        ]}
      />
    </>
  );
}

export function View() {
  // The main action has no permission test of its own here. Deciding on a variation is what needs
  // permission, and decisionsOn tests that.
  return (
    <ProjectScreen
      title={TITLES.variations()}
      mainAction={{ label: newVariation(), run: newVariationModal }}
      Body={Variations}
    />
  );
}
