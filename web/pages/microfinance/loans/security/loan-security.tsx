/*
 * Draws the security held for one loan as two cards, one for its guarantors and one for its
 * collateral. Each card loads its own list and shows a line of text when that list is empty.
 * Entries share one heading layout, with a name, a line of amounts or identity details and a
 * status badge, and put the stored documents of the guarantor or item below it. Collateral entries
 * also carry buttons for the revaluation and inspection dialogs and for adding a photo, and the
 * recording ones depend on a permission. Nothing is passed between the two cards except the loan
 * itself.
 */
import type { Collateral, Guarantor } from '#contract/microfinance/applications/application.ts';
import type { Loan } from '#contract/microfinance/loans/loan.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { propertyKinds, relationships } from '#features/microfinance/client-terms.ts';
import { statusLook } from '#features/microfinance/terms.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { mfCan } from '../../access.ts';
import { DocumentStrip } from '../../files/stored-file.tsx';
import { chooseFiles, uploadAndFile, uploadError } from '../../files/uploads.ts';
import { lendingData } from '../../lending-data.ts';
import { registerCollateralInspection, viewCollateralInspections } from './inspections.tsx';
import { recordCollateralRevaluation, viewCollateralRevaluations } from './revaluations.tsx';

/** Guarantors are taken against the application, and a server may leave them linked to it alone. */
async function readGuarantors({ loanId, applicationId }: Loan) {
  // The loan is asked about first, and the application only if that succeeds with an empty list,
  // so guarantors linked to the loan win and the two lists are not merged.
  const linked = await lendingData.rows('GET /mf/guarantors', 'guarantors?', { query: { loanId }, bare: true });
  // Three cases end here: a failed read, which goes back as the failure it is, a list with at
  // least one guarantor, and an empty list for a loan without an application. For example, two
  // linked guarantors are returned at once, while none plus an applicationId leads to the second
  // request, whose result is final.
  if (!linked.ok || linked.data.length > 0 || !applicationId) return linked;
  return lendingData.rows('GET /mf/guarantors', 'guarantors?', { query: { applicationId }, bare: true });
}

/**
 * Takes the first file of the selection and ignores the rest, and an empty selection ends without
 * a message. The entity type and id given to the upload are the same pair the entry's
 * DocumentStrip uses to name the item.
 */
function uploadCollateralPhoto(entityId: string, [file]: File[]) {
  if (!file) return;
  toast(lang('Uploading collateral photo...', 'Inapakia picha ya dhamana...'), 'info');
  // Nothing waits for the upload, hence the toast before it: the user sees at once that work has
  // begun, and the outcome is told by the success or failure text.
  void runRequest({
    request: () =>
      uploadAndFile(file, { entityType: 'collateral', entityId, documentType: 'collateral_photo', status: 'active' }),
    success: lang('Photo uploaded!', 'Picha imepakiwa!'),
    failure: uploadError,
  });
}

/**
 * Gives false for 0, null and undefined, so an amount nobody filled in adds no "Income: 0" to the
 * detail line. With an amount it gives the label, a colon and the formatted money.
 */
const amountAs = (label: string, amount: number | null | undefined) =>
  Boolean(amount) && `${label}: ${formatMoney(amount)}`;

/**
 * The row may not wrap, which keeps the badge beside the name on a narrow screen. The status code
 * is turned into both label and tone by statusLook, so callers pass the raw status.
 */
function Heading({ name, detail, status }: { name: string; detail: string; status: string }) {
  const { label, tone } = statusLook(status);
  return (
    <Row justify="between" align="start" wrap={false}>
      <Stack gap="none">
        <Text strong>{name}</Text>
        <Text tone="neutral" size="small">
          {detail}
        </Text>
      </Stack>
      <Badge tone={tone}>{label}</Badge>
    </Row>
  );
}

/**
 * Income and pledged value come through amountAs and drop out when they are zero or absent, but
 * the identity document is written in every case, with its type in capitals: "passport" becomes
 * "PASSPORT: " and the number.
 */
function GuarantorEntry({ guarantor }: { guarantor: Guarantor }) {
  const { guarantorId, firstName, lastName, phoneNumber, relationship, nationalIdType, nationalId } = guarantor;
  return (
    <Stack gap="small">
      <Heading
        name={dotted(`${firstName} ${lastName}`, formatPhone(phoneNumber), relationships.label(relationship))}
        detail={dotted(
          `${nationalIdType.toUpperCase()}: ${nationalId}`,
          amountAs(lang('Income', 'Kipato'), guarantor.monthlyIncome),
          amountAs(lang('Pledged', 'Ameweka'), guarantor.collateralValue),
        )}
        status={guarantor.status}
      />
      <DocumentStrip entityType="guarantor" entityId={guarantorId} />
    </Stack>
  );
}

/**
 * The mayCheck entries of the action list become false without the permission, so such a user
 * keeps the two history buttons and loses the three that record something.
 */
function CollateralEntry({ item }: { item: Collateral }) {
  const { collateralId, photoUrl, photoUrls = [] } = item;
  // Joins the single photo and the list without showing one twice. A photoUrl of "a" with the list
  // ["b"] gives ["a", "b"], while with ["b", "a"] the list stays as it is. A missing list counts
  // as empty, so "a" alone gives ["a"].
  const photos = photoUrl && !photoUrls.includes(photoUrl) ? [photoUrl, ...photoUrls] : photoUrls;
  const mayCheck = mfCan('appraise_loan');
  const addPhoto = () => chooseFiles({ multiple: false }, (files) => uploadCollateralPhoto(collateralId, files));
  return (
    <Stack gap="small">
      <Heading
        name={`${propertyKinds.label(item.type)} — ${item.description}`}
        detail={dotted(
          amountAs(lang('Estimated', 'Makadirio'), item.estimatedValue),
          amountAs(lang('Valuation', 'Thamani'), item.valuationAmount),
        )}
        status={item.status}
      />
      <DocumentStrip entityType="collateral" entityId={collateralId} urls={photos} />
      <Row>
        <ActionButtons
          inline={2}
          size="small"
          actions={[
            { label: lang('Revaluations', 'Marekebisho'), run: () => viewCollateralRevaluations(collateralId) },
            { label: lang('Inspections', 'Ukaguzi'), run: () => viewCollateralInspections(collateralId) },
            mayCheck && {
              label: lang('+ Revaluation', '+ Marekebisho'),
              run: () => void recordCollateralRevaluation(collateralId),
            },
            mayCheck && {
              label: lang('+ Inspection', '+ Ukaguzi'),
              run: () => void registerCollateralInspection(collateralId),
            },
            mayCheck && { label: lang('+ Photo', '+ Picha'), run: addPhoto },
          ]}
        />
      </Row>
    </Stack>
  );
}

export function LoanSecurity({ loan }: { loan: Loan }) {
  const { loanId } = loan;
  // Guarantors need a resource built by hand because their read may take two requests. It is keyed
  // on loanId rather than on the loan object, and the path names what the resource follows, since
  // the custom read does not say it.
  const guarantors = useFollow(
    useResource(() => readGuarantors(loan), [loanId]),
    '/mf/guarantors',
  );
  // One request is enough here, so the ready-made list hook does; unlike the guarantors,
  // collateral has no second look by application.
  const collateral = lendingData.useList('GET /mf/collateral', 'collateral?', { query: { loanId }, bare: true });
  return (
    <Stack>
      <Card id="loan-guarantor-section" title={lang('Guarantors', 'Wadhamini')}>
        <Loaded resource={guarantors}>
          {(all) => (
            <Stack>
              {all.map((guarantor) => (
                <GuarantorEntry key={guarantor.guarantorId} guarantor={guarantor} />
              ))}
              {all.length === 0 && (
                <Text tone="neutral">{lang('No guarantors registered.', 'Hakuna mdhamini aliyesajiliwa.')}</Text>
              )}
            </Stack>
          )}
        </Loaded>
      </Card>
      <Card id="loan-collateral-section" title={lang('Collateral', 'Dhamana')}>
        <Loaded resource={collateral}>
          {(all) => (
            <Stack>
              {all.map((item) => (
                <CollateralEntry key={item.collateralId} item={item} />
              ))}
              {all.length === 0 && (
                <Text tone="neutral">{lang('No collateral registered.', 'Hakuna dhamana iliyosajiliwa.')}</Text>
              )}
            </Stack>
          )}
        </Loaded>
      </Card>
    </Stack>
  );
}
