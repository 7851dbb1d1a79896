/*
 * Renders the collateral list of one application or client through the shared SecurityCard and
 * supplies the dialogs and requests behind its buttons. Each row passes through describe, whose
 * actions close over that item, so an edit or an upload works on the record as it was when the row
 * was drawn. Adding goes through addCollateral with the holder, while editing and adding files
 * meet in attachFiles. The outcomes of all three end in announceStored, which tells the user about
 * files that were lost.
 */
import type { ComponentChildren } from 'preact';
import type { Collateral } from '#contract/microfinance/applications/application.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult, succeed } from '#core/requests/request.ts';
import { propertyKinds } from '#features/microfinance/client-terms.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Loadable } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { withEditReason } from '../ask-reason.tsx';
import { DocumentStrip } from '../files/stored-file.tsx';
import { chooseFiles } from '../files/uploads.ts';
import { lendingData, serverReason } from '../lending-data.ts';
import { SecurityCard } from './security-card.tsx';
import { announceStored, openCollateralForm } from './security-forms.tsx';
import { addCollateral, type CollateralHolder, type Stored, uploadEach } from './security-requests.ts';

const saved = () => lang('Collateral saved!', 'Dhamana imehifadhiwa!');

/**
 * Uploads come first because the PUT carries their addresses. A file that fails to upload does not
 * make the result a failure: with three files and one failure, two addresses are sent and the one
 * lost file comes back as the data of a successful result.
 */
async function attachFiles({ collateralId, loanId, applicationId }: Collateral, files: File[]): Stored {
  const { photoUrls, failures } = await uploadEach(files, 'collateral', collateralId);
  // Without an uploaded file there is no PUT. This covers an edit with no files chosen, where the
  // empty list counts as full success, and also the case where every upload failed.
  if (photoUrls.length === 0) return succeed(failures);
  const input = { bare: true, params: { collateralId }, body: { photoUrls, loanId, applicationId } } as const;
  return mapResult(await lendingData.call('PUT /mf/collateral/:collateralId', input), () => failures);
}

function addFiles(item: Collateral, files: File[]) {
  async function request() {
    const result = await attachFiles(item, files);
    // The message is given here and not through runRequest, because a successful result may still
    // list lost files and then needs an error text.
    if (result.ok) announceStored(result.data, lang('Files added', 'Faili zimeongezwa'));
    return result;
  }
  return runRequest({ request, failure: serverReason() });
}

async function editCollateral(item: Collateral) {
  const { collateralId, loanId, applicationId } = item;
  const failures = await openCollateralForm(
    { body: item },
    withEditReason(lang('this collateral', 'dhamana hii'), async ({ body, files }, editReason) => {
      const input = {
        bare: true,
        params: { collateralId },
        body: { ...body, loanId, applicationId, editReason },
      } as const;
      const updated = await lendingData.call('PUT /mf/collateral/:collateralId', input);
      // Files are uploaded only once the fields are accepted, so a refused edit leaves no uploads
      // behind. An edit with files therefore makes two PUT calls to the same record.
      return updated.ok ? attachFiles(item, files) : updated;
    }),
    item,
  );
  announceStored(failures, saved());
}

/**
 * The amount shown is the valuation if there is one, even 0, and the estimate only when the
 * valuation is null or undefined.
 */
function describe(item: Collateral) {
  const { collateralId, registrationNumber, ownerName, location } = item;
  return {
    id: collateralId,
    title: `${propertyKinds.label(item.type)} — ${item.description}`,
    detail: dotted(formatMoney(item.valuationAmount ?? item.estimatedValue), registrationNumber, ownerName, location),
    files: <DocumentStrip entityType="collateral" entityId={collateralId} urls={item.photoUrls} />,
    actions: [
      { label: WORDS.edit(), run: () => void editCollateral(item) },
      {
        label: lang('Add files', 'Ongeza faili'),
        run: () => chooseFiles({ multiple: true }, (files) => addFiles(item, files)),
      },
      {
        label: lang('Revaluations', 'Uthamini upya'),
        run: async () =>
          (await forDialog(import('../loans/security/revaluations.tsx')))?.viewCollateralRevaluations(collateralId),
      },
      {
        label: lang('Inspections', 'Ukaguzi'),
        run: async () =>
          (await forDialog(import('../loans/security/inspections.tsx')))?.viewCollateralInspections(collateralId),
      },
    ],
  };
}

interface CollateralCardProps {
  source: Loadable<Collateral[]>;
  holder: CollateralHolder;
  children?: ComponentChildren;
}

export function CollateralCard({ holder, ...card }: CollateralCardProps) {
  const add = async () =>
    announceStored(await openCollateralForm({}, (entry) => addCollateral(holder, entry)), saved());
  return (
    <SecurityCard
      {...card}
      title={lang('Collateral', 'Dhamana')}
      empty={lang('No collateral recorded.', 'Hakuna dhamana iliyorekodiwa.')}
      failed={lang('Failed to load collateral', 'Hitilafu kupakia dhamana')}
      add={{ label: lang('Add collateral', 'Ongeza dhamana'), run: add }}
      describe={describe}
    />
  );
}
