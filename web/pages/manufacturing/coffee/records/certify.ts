/*
 * Takes a coffee record from the review menu entry to the server's decision. reviewAction decides
 * whether the entry is offered; reviewReport loads the dialog code, lists the record's details and
 * posts the ruling. A refusal comes back as readable text from refusalText. Rejecting a sale leads
 * one step further, to offerCancelling, because the rejection alone leaves the sale counted.
 */
import { LOCATION_KEYS, type ManufacturingAction, plainText } from '#contract/manufacturing/action.ts';
import { certificationOf } from '#contract/manufacturing/shared-mode/certification.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { typeName } from '../frame/chain-words.ts';
import { HEADS } from '../frame/terms.ts';
import { seesPrices } from '../frame/works.ts';

/**
 * An unknown or missing code falls through to the general message, so a new server code still
 * gives the user some text.
 */
function refusalText(code = ''): string {
  const texts: Partial<Record<string, string>> = {
    role_required: lang('Only a manager can review this.', 'Meneja pekee ndiye anaweza.'),
    remarks_required: lang('A remark is required.', 'Maelezo yanahitajika.'),
    already_certified: lang('Already certified.', 'Tayari imethibitishwa.'),
  };
  return texts[code] ?? lang('Could not save.', 'Imeshindwa.');
}

/**
 * Hides location keys, keys ending in " ID" and, for users who may not see prices, keys containing
 * "(TZS)". "Contract value (TZS)" therefore depends on seesPrices, while "Net kg" does not.
 */
const isShown = (key: string) =>
  !LOCATION_KEYS.includes(key) && !key.endsWith(' ID') && (seesPrices() || !key.includes('(TZS)'));

/**
 * Used both inside the review of a sale and in the question after its rejection, so the warning
 * reads the same before and after.
 */
const stillCounts = () =>
  lang(
    'A rejected sale still counts in stock, revenue and its invoice until it is cancelled.',
    'Mauzo yaliyokataliwa bado yanahesabiwa kwenye stoki, mapato na ankara yake hadi yaghairiwe.',
  );

async function offerCancelling(sale: ManufacturingAction): Promise<void> {
  const question = `${stillCounts()} ${lang('Cancel it now?', 'Ghairi sasa?')}`;
  const answers = { okText: lang('Cancel the sale', 'Ghairi mauzo'), cancelText: lang('Not now', 'Si sasa') };
  if (!(await vxConfirm(question, answers))) return;
  // Loaded only after the user has agreed, so the correction forms are not fetched for a review
  // that ends without cancelling.
  const { openRecordVoid } = await import('../../corrections/correction-forms.tsx');
  await openRecordVoid(sale);
}

async function reviewReport(report: ManufacturingAction): Promise<void> {
  const { actionId, actionType, details } = report;
  const isSale = actionType === 'coffee-sale';
  // Both modules load in parallel, and the dialog needs both. A falsy result ends the review
  // before anything is shown.
  const code = await forDialog(
    Promise.all([import('../frame/review-dialog.tsx'), import('../../history/detail-words.ts')]),
  );
  if (!code) return;
  const [{ openReview }, { namedDetails, shownText }] = code;
  const earlier = plainText(details.certificationRemarks);
  openReview({
    title: typeName(actionType),
    facts: [
      ...namedDetails({ actionType, details }).map(
        ({ key, label, value }) => isShown(key) && plainText(value) && { label, value: shownText(key, value) },
      ),
      earlier && { label: lang('Earlier remarks', 'Maelezo ya awali'), value: earlier, wide: true },
    ],
    fields: isSale && stillCounts(),
    // Runs offerCancelling only for a rejected sale; any other record or ruling gives false and
    // nothing follows.
    onDecided: (ruling) => isSale && ruling === 'rejected' && offerCancelling(report),
    async send(ruling, remarks) {
      // The dialog says 'approved' where the endpoint expects 'certified'; 'returned' and
      // 'rejected' pass unchanged. `as const` keeps the decision a literal type.
      const body = { actionId, decision: ruling === 'approved' ? 'certified' : ruling, remarks } as const;
      const decided = await companyData.call('POST /manufacturing/coffee/actions/certify', { body });
      return decided.ok ? decided : refusalText(decided.data.error);
    },
    success: {
      approved: lang('Approved.', 'Imekubaliwa.'),
      returned: lang('Returned for correction.', 'Imerudishwa.'),
      rejected: lang('Rejected.', 'Imekataliwa.'),
    },
  });
}

/** Offered to everyone: the server says who may decide. */
export function reviewAction(report: ManufacturingAction): Action | false {
  // A certified record gets false instead of an action. A returned one can still be reviewed, and
  // its earlier remarks then appear among the facts.
  return (
    !['', 'certified'].includes(certificationOf(report)) && { label: HEADS.review(), run: () => reviewReport(report) }
  );
}
