/*
 * Takes a new contract sale through three stages in one form dialog: buyer, goods, then price and
 * terms. One form holds the values of all three stages, and its submit either checks the open
 * stage and moves on or, at the last stage, sends the contract. Each change of stage runs through
 * one function, which clears old messages and carries out the adjustments that depend on the stage
 * left or entered. The dialog closes with the server's reply, after which the caller marks the
 * customer list stale, switches the tab and opens the new contract.
 */
import { useComputed, useSignal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import type { InstalmentSettings } from '#contract/accounting/instalment-sale.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { QuoteCard, useQuote } from '#features/instalments/quote-card.tsx';
import { fetchInventoryItems } from '#features/item-catalogue/catalogue.ts';
import { askSamePerson } from '#features/namesakes/ask-same-person.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Stepper } from '#ui/screen/stepper.tsx';
import { customers } from '../../customers/customer-book.ts';
import { openContract } from '../contract/contract-detail.tsx';
import { createContract, fetchQuote, plans, refusalText, settings } from '../instalment-requests.ts';
import { openTab } from '../open-tab.ts';
import { BuyerStage } from './buyer-stage.tsx';
import {
  blankContract,
  buyerProblem,
  type ContractValues,
  goodsProblem,
  otherNamesake,
  planNumbers,
  requestBody,
  toldApart,
} from './contract-values.ts';
import { GoodsStage } from './goods-stage.tsx';
import { TermsStage } from './terms-stage.tsx';

/**
 * The stages are consecutive numbers in screen order, because Back and Next subtract or add one
 * and the stepper takes the number as its current step.
 */
const [BUYER, GOODS, TERMS] = [0, 1, 2];

function VehicleRefusal({ onOverrule }: { onOverrule: () => void }) {
  const overrule = (
    <Button size="small" onClick={onOverrule}>
      {lang('It is not a vehicle (spare part / accessory)', 'Si chombo cha moto (kipuri / kifaa)')}
    </Button>
  );
  return (
    <Notice tone="danger" actions={overrule}>
      {refusalText('vehicles_are_sold_in_tarvolt')} <a href={moduleLink('tarvolt360')}>Tarvolt 360</a>.
    </Notice>
  );
}

type Created = ReplyOf<'POST /accounting/contract-sales/contracts'>;

interface NewContractProps {
  rules: InstalmentSettings | undefined;
  onCreated: (created: Created) => void;
}

function NewContract({ rules, onCreated }: NewContractProps) {
  // The two kinds of message are kept apart: `problem` is plain text for the form's message line,
  // while `vehicle` selects a notice above the stage.
  const stage = useSignal(BUYER);
  const problem = useSignal('');
  const vehicle = useSignal<'refused' | 'overruled'>();

  /** The buyer as typed, before they were told apart from a namesake. */
  const typedBuyer = useRef<Partial<ContractValues>>(undefined);
  // Remembers, from the last time the terms were left, whether the deposit was still the plan's
  // own figure. It starts false, so the first arrival at the terms leaves the deposit as it is.
  const hasPlanDeposit = useRef(false);

  // Works the deposit out afresh from the current values on each call, so it follows changes to
  // the goods. With no plan chosen, or none loaded, `planNumbers` gets undefined as the plan.
  function planDeposit() {
    const plan = plans.data?.find(({ planId }) => planId === form.values.planId);
    return planNumbers(form.values, plan).depositAmount;
  }

  // Clears both messages first, so a caller that wants to show one after the move must set it
  // after this call.
  function goTo(target: number) {
    problem.value = '';
    vehicle.value = undefined;
    // Has to run before `stage` changes, as it asks which stage is being left. If the plan gives
    // 50,000 and the field holds 50,000, the deposit is worked out again on return; a typed 60,000
    // is kept.
    if (stage.value === TERMS) hasPlanDeposit.current = form.values.depositAmount === planDeposit();
    if (target === TERMS && hasPlanDeposit.current) form.set({ depositAmount: planDeposit() });
    // Going back to the buyer undoes the telling apart, so the fields show what was typed. The ref
    // is emptied so that a later return does not overwrite newer typing.
    if (target === BUYER && typedBuyer.current) {
      form.set(typedBuyer.current);
      typedBuyer.current = undefined;
    }
    stage.value = target;
  }

  // Checks the buyer or goods stage and moves one stage on. It gives undefined on every path,
  // since no contract exists yet.
  async function advance(values: ContractValues) {
    const code = stage.value === BUYER ? buyerProblem(values, rules?.requireGuarantor === true) : goodsProblem(values);
    if (code) {
      problem.value = refusalText(code);
      return undefined;
    }
    // Namesakes matter only at the buyer stage. If the customer list did not load, there is nobody
    // to compare with and the sale goes on without the question.
    const namesake = stage.value === BUYER ? otherNamesake(values, customers.data ?? []) : undefined;
    if (namesake && !(await askSamePerson(namesake.displayName, namesake.phone))) {
      const { customerId, customerName, customerEmail, customerAddress } = values;
      // Kept before `form.set` replaces the buyer's details; `goTo` puts these four fields back if
      // the user returns to the first stage.
      typedBuyer.current = { customerId, customerName, customerEmail, customerAddress };
      form.set(toldApart(values, namesake));
    }
    goTo(stage.value + 1);
    return undefined;
  }

  // Holds the very object last sent, so that `submit` can recognise it by identity when it is
  // handed in again.
  const sent = useRef<ContractValues>(undefined);
  // Sends the contract and returns the result only on success. A vehicle refusal leads back to the
  // goods stage, where the items can be marked; other failures leave the stage as it is and show
  // their text.
  async function create(values: ContractValues) {
    problem.value = '';
    sent.current = values;
    const result = await createContract(requestBody(values));
    if (result.ok) return result;
    if (result.data.error === 'vehicles_are_sold_in_tarvolt') {
      // The order matters: `goTo` resets `vehicle`, so setting it first would lose the refusal
      // notice.
      goTo(GOODS);
      vehicle.value = 'refused';
    } else problem.value = failureText(result);
    return undefined;
  }

  // Every step forward is a submit, so that the fields of the stage are checked before they leave the screen.
  const form: FormState<ContractValues, Created> = useForm({
    initial: blankContract(rules?.processingFee),
    // Chooses between creating and advancing by the open stage, except for a resent object, which
    // must go to `create` even if the user has stepped back. Both comparisons are of object
    // identity, not content.
    submit(values) {
      // What was sent comes back to finish a contract whose reply was lost, whatever stage is open by now.
      const isUnfinished = values === sent.current && values !== form.values;
      return stage.value === TERMS || isUnfinished ? create(values) : advance(values);
    },
    onSaved: onCreated,
  });
  // A problem found here takes precedence over the form's own message, which shows when `problem`
  // is empty.
  const message = useComputed(() => problem.value || form.message.value);

  // Outside the terms stage there is no request body, so unfinished goods are not priced.
  const quote = useQuote(stage.value === TERMS ? requestBody(form.values) : undefined, fetchQuote);

  // Marks every item, not just one, since the refusal does not say which was meant. The notice
  // lasts until the next change of stage, and the contract has to be submitted again from the
  // terms.
  function markAsNoVehicles() {
    form.set({ items: form.values.items.map((item) => ({ ...item, notAVehicle: true })) });
    vehicle.value = 'overruled';
  }

  // Disabled while the form is busy, so that the stage does not change under a running check or
  // request.
  const back = (
    <Button disabled={form.busy.value} onClick={() => goTo(stage.value - 1)}>
      {WORDS.back()}
    </Button>
  );

  return (
    <FormDialog
      form={{ ...form, message }}
      messageId="csErr"
      size="wide"
      title={lang('New contract sale', 'Mauzo mapya kwa mkataba')}
      footer={stage.value > BUYER && back}
      // Until the quote answers, so that neither a double tap on Next nor a slow reply signs a schedule unseen.
      submitDisabled={stage.value === TERMS && !quote.isCurrent}
      submitLabel={stage.value === TERMS ? lang('Create contract', 'Unda mkataba') : lang('Next', 'Endelea')}
    >
      <Stepper
        current={stage.value}
        steps={[
          lang('Buyer and guarantor', 'Mnunuzi na mdhamini'),
          lang('The goods', 'Bidhaa'),
          lang('Price and terms', 'Bei na masharti'),
        ]}
      />
      {vehicle.value === 'refused' && <VehicleRefusal onOverrule={markAsNoVehicles} />}
      {vehicle.value === 'overruled' && (
        <Notice>
          {lang(
            'Marked — go to step 3 and press Create contract again.',
            'Imewekwa — nenda hatua ya 3 ubonyeze Unda mkataba tena.',
          )}
        </Notice>
      )}
      {stage.value === BUYER && <BuyerStage form={form} />}
      {stage.value === GOODS && <GoodsStage form={form} />}
      {stage.value === TERMS && (
        <TermsStage
          form={form}
          quote={<QuoteCard answer={quote.answer} retry={quote.retry} intervalDays={form.values.intervalDays} />}
        />
      )}
    </FormDialog>
  );
}

function announce({ contract: { contractNumber, accountingInvoiceNumber } }: Created): void {
  toast(
    lang(
      `Contract ${contractNumber} created — invoice ${accountingInvoiceNumber}`,
      `Mkataba ${contractNumber} umeundwa — ankara ${accountingInvoiceNumber}`,
    ),
  );
}

export async function openNew(): Promise<void> {
  // Started without waiting, so that a slow catalogue does not delay the dialog.
  void fetchInventoryItems();
  // Without the settings the sheet still opens: the server checks their rules again.
  const read = await forDialog(Promise.all([settings.load(), customers.load()]));
  // Without an answer from `forDialog` nothing opens. Only the settings' result is used below; the
  // customers are awaited so that their list can be there for the namesake check.
  if (!read) return;
  const [rules] = read;
  const created = await openDialog<Created>((close) => (
    <NewContract
      rules={rules.ok ? rules.data : undefined}
      onCreated={(made) => {
        close(made);
        announce(made);
      }}
    />
  ));
  // Closing the dialog without creating a contract gives nothing, and then the list, the tab and
  // the detail view stay untouched.
  if (!created) return;

  customers.invalidate();
  openTab.value = 'contracts';
  void openContract(created.contract);
}
