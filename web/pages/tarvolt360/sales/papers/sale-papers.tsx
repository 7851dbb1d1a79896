/*
 * Builds the printed papers of a sale, each as a promise of a string. Statements and receipts turn
 * the sales records into the shapes that the shared instalment pages take, and leave the layout to
 * those pages. The contract puts together its own body of parties, terms, signatures and schedule,
 * and borrows only the schedule listing. Its terms read settings directly, so those are loaded
 * before the body is built.
 */
import type { SalesAgreement, SalesPayment, SalesVehicle } from '#contract/fleet/sales/sales-records.ts';
import { BASE_CURRENCY } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { formatMoney } from '#core/money.ts';
import { cachedBranches, getActiveBranchId } from '#core/session/active-location.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import {
  both,
  Pairs,
  renderBilingualPage,
  SellerSignature,
  SignatureBlock,
} from '#features/instalments/prints/bilingual-page.tsx';
import {
  type PaperWording,
  type PrintedContract,
  type PrintedReceipt,
  receiptPage,
  ScheduleListing,
  statementPage,
} from '#features/instalments/prints/contract-pages.tsx';
import { loadSeller } from '#features/instalments/prints/seller.ts';
import { label } from '../../register/display.ts';
import { modeSettings, settingValue } from '../../register/records.ts';
import { freqText, paidBy } from '../sales-words.ts';

function wording(): PaperWording {
  // The branch is the one active in this session, not one recorded on the sale. With no cached
  // branches or no match the name is undefined.
  const branchName = cachedBranches.read()?.find(({ branchId }) => branchId === getActiveBranchId())?.name;
  return { statusLabel: label, reversed: 'REVERSED / IMEFUTWA', balanceNow: 'Salio baada ya malipo', branchName };
}

/**
 * The defaults cover only fields that are undefined; a null would pass through. `position` has no
 * default and goes on as it is.
 */
function printed({
  agreementNumber,
  customerName = '',
  vehicleLabel = '',
  contractPrice = 0,
  schedule = [],
  position,
  status,
}: SalesAgreement): PrintedContract {
  // The shared pages speak of contracts in general: the agreement number becomes the contract
  // number and the vehicle label the title. Sales set the processing fee to 0.
  return {
    contractNumber: agreementNumber,
    customerName,
    title: vehicleLabel,
    currency: BASE_CURRENCY,
    contractPrice,
    processingFee: 0,
    schedule,
    position,
    status,
  };
}

/**
 * The contract may be missing. The receipt then still prints, with its number, customer and title
 * blank.
 */
function printedReceipt(agreement: SalesAgreement | undefined, payment: SalesPayment): PrintedReceipt {
  // Defaults for what a payment may lack. They are spread first, so a payment's own penalty of
  // 2,500 wins and one without a penalty gets 0.
  const parts = { depositAmount: 0, penaltyAmount: 0, allocations: [], receivedByName: '' };
  const contract = {
    contractNumber: agreement?.agreementNumber ?? '',
    customerName: agreement?.customerName ?? '',
    title: agreement?.vehicleLabel ?? '',
  };
  // Order matters: later entries replace earlier ones. The contract's details and the readable
  // method and provider must follow `payment`, or its raw values would be printed instead.
  return {
    ...parts,
    ...payment,
    ...contract,
    method: paidBy(payment),
    provider: label(payment.provider),
    currency: BASE_CURRENCY,
  };
}

/**
 * Nothing is filtered or sorted here, so the caller decides which payments are handed on and in
 * what order.
 */
export function salesStatement(agreement: SalesAgreement, payments: SalesPayment[]): Promise<string> {
  return statementPage(
    printed(agreement),
    payments.map((payment) => printedReceipt(agreement, payment)),
    wording(),
  );
}

export function salesReceipt(agreement: SalesAgreement | undefined, payment: SalesPayment): Promise<string> {
  return receiptPage(agreement && printed(agreement), printedReceipt(agreement, payment), wording());
}

/**
 * The first two clauses are always printed, and the seller's own terms come last if there are any.
 * A credit sale adds the repossession clause, and the late fee clause only when a fee is set: 5%
 * with 3 days of grace reads "more than 3 days late bears a fee of 5%". A cash sale without own
 * terms has just two clauses.
 */
function Clauses({
  agreement: { saleType, lateFeePercent: fee, lateFeeGraceDays: grace = 0 },
}: {
  agreement: SalesAgreement;
}) {
  // Read without waiting, so the sales settings must already be loaded; `salesContract` sees to
  // that. Otherwise the fallback of 14 days could be printed in place of the seller's own figure.
  const notice = settingValue('sales', 'repossessionNoticeDays', 14);
  const ownTerms = settingValue('sales', 'contractTerms', '');
  // Any type other than cash counts as credit, a missing one too. The deposit row of the contract
  // uses the same test.
  const isCredit = saleType !== 'cash';
  return (
    <ol class="clauses">
      <li>
        {both(
          'Chombo ni mali ya Muuzaji hadi bei yote ilipwe.',
          'The vehicle belongs to the Seller until the whole price is paid.',
        )}
      </li>
      <li>
        {both(
          'Mnunuzi amekikagua chombo, na anakitunza kwa gharama zake.',
          'The Buyer has inspected the vehicle, and keeps it up at their own cost.',
        )}
      </li>
      {isCredit && !!fee && (
        <li>
          {both(
            `Rejesho likichelewa zaidi ya siku ${grace} hutozwa ada ya ${fee}%.`,
            `An instalment more than ${grace} days late bears a fee of ${fee}%.`,
          )}
        </li>
      )}
      {isCredit && (
        <li>
          {both(
            `Marejesho yasipolipwa, Muuzaji anaweza kukirejesha chombo baada ya notisi ya siku ${notice}.`,
            `If instalments go unpaid, the Seller may repossess the vehicle after ${notice} days’ notice.`,
          )}
        </li>
      )}
      {ownTerms && <li>{ownTerms}</li>}
    </ol>
  );
}

/**
 * `unit` may be missing: the vehicle's label comes from the agreement, but its year, colour,
 * chassis and engine numbers come only from the unit and are then absent.
 */
export async function salesContract(agreement: SalesAgreement, unit: SalesVehicle | undefined): Promise<string> {
  const { agreementNumber, customerName, guarantorName, saleType } = agreement;
  // Both loads run side by side, and a failure of either rejects the whole contract. The result of
  // the second is not kept, since `settingValue` reads the settings by name afterwards.
  const [seller] = await Promise.all([loadSeller(), modeSettings.sales.load()]);
  const signedOn = formatCalendarDate(agreement.signedAt);
  // Rows and blocks that do not apply come out falsy, such as the guarantor's or a cash sale's
  // deposit. The buyer's signature falls back to the customer's name when no signer's name is
  // recorded. The schedule heading appears only if there are lines to list.
  const body = (
    <>
      <Pairs
        rows={[
          [
            both('Mnunuzi', 'Buyer'),
            dotted(customerName, agreement.customerPhone, agreement.customerNationalId, agreement.customerAddress),
          ],
          guarantorName && [
            both('Mdhamini', 'Guarantor'),
            dotted(guarantorName, agreement.guarantorPhone, agreement.guarantorNationalId),
          ],
          [both('Chombo', 'Vehicle'), dotted(agreement.vehicleLabel, unit?.year, unit?.color)],
          [both('Chasisi na injini', 'Chassis and engine'), dotted(unit?.chassisNumber, unit?.engineNumber)],
          [both('Bei ya mkataba', 'Contract price'), formatMoney(agreement.contractPrice), 'strong'],
          saleType !== 'cash' && [both('Malipo ya awali', 'Deposit'), formatMoney(agreement.depositAmount)],
          [both('Marejesho', 'Instalments'), freqText(agreement)],
        ]}
      />
      <h2>{both('Masharti', 'Terms')}</h2>
      <Clauses agreement={agreement} />
      <div class="signers">
        <SellerSignature seller={seller} date={signedOn} />
        <SignatureBlock
          title={both('Mnunuzi', 'Buyer')}
          pictures={[safeImageUrl(agreement.buyerSignatureRef ?? '')]}
          name={agreement.signedByName || customerName}
          date={signedOn}
        />
      </div>
      <div class="signers">
        {guarantorName && <SignatureBlock title={both('Mdhamini', 'Guarantor')} pictures={[]} name={guarantorName} />}
        {settingValue('sales', 'contractWitness', true) && (
          <SignatureBlock title={both('Shahidi', 'Witness')} pictures={[]} />
        )}
      </div>
      {!!agreement.schedule?.length && <h2>{both('Ratiba', 'Schedule')}</h2>}
      <ScheduleListing contract={printed(agreement)} />
    </>
  );
  // This is the handover date; the signatures carry the signing date, and the two can differ.
  const subtitle = dotted(agreementNumber, formatCalendarDate(agreement.handoverDate));
  return renderBilingualPage({
    seller,
    branchName: wording().branchName,
    title: agreementNumber,
    heading: both('Mkataba wa Mauzo ya Chombo', 'Vehicle Sale Agreement'),
    subtitle,
    body,
  });
}
