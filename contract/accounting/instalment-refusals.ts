/** Why instalment selling declines a request, by error code, in English and Swahili. */
export const INSTALMENT_REFUSALS = {
  customer_name_required: ['Enter the buyer’s name.', 'Andika jina la mnunuzi.'],
  guarantor_required: ['This business requires a guarantor.', 'Biashara hii inahitaji mdhamini.'],
  contract_items_required: ['Add at least one item.', 'Ongeza angalau bidhaa moja.'],
  item_incomplete: ['Each item needs a description and a cash price.', 'Kila bidhaa inahitaji maelezo na bei.'],
  vehicles_are_sold_in_tarvolt: [
    'Vehicles are not sold here. Sell them in',
    'Vyombo vya moto haviuzwi hapa. Viuze kwenye',
  ],
  installment_count_invalid: [
    'The number of instalments must be a whole number from 1 to 1,000.',
    'Idadi ya marejesho iwe namba kamili kuanzia 1 hadi 1,000.',
  ],
  interval_days_required: ['Enter the number of days between instalments.', 'Weka idadi ya siku kati ya marejesho.'],
  installment_amount_required: ['Enter the instalment amount.', 'Weka kiasi cha rejesho.'],
  contract_price_below_cash: [
    'The contract price cannot be below the cash price.',
    'Bei ya mkataba haiwezi kuwa chini ya bei ya taslimu.',
  ],
  deposit_below_minimum: [
    'The deposit is below the minimum. Raise it, or accept a lower deposit.',
    'Malipo ya awali yako chini ya kiwango. Yaongeze, au kubali malipo madogo zaidi.',
  ],
  deposit_covers_price: [
    'The deposit leaves nothing to pay in instalments.',
    'Malipo ya awali hayaachi kitu cha kulipa kwa marejesho.',
  ],
  paid_now_exceeds_deposit: [
    'More is paid now than the deposit and the contract fee.',
    'Kinacholipwa sasa kinazidi malipo ya awali na ada ya mkataba.',
  ],
  first_due_before_agreement: [
    'The first instalment cannot fall before the agreement date.',
    'Rejesho la kwanza haliwezi kuwa kabla ya tarehe ya mkataba.',
  ],
  delivery_date_required: ['Enter the date of the handover.', 'Weka tarehe ya makabidhiano.'],
  plan_name_required: ['Give the plan a name.', 'Upe mpango jina.'],
  contract_closed: ['This contract is closed.', 'Mkataba huu umefungwa.'],
  contract_has_receipts: [
    'Reverse this contract’s receipts before cancelling it.',
    'Futa risiti za mkataba huu kabla ya kuughairi.',
  ],
  books_out_of_step: [
    'Post this contract’s receipts to the books first.',
    'Ingiza kwanza risiti za mkataba huu kwenye hesabu.',
  ],
  amount_required: ['Enter the amount received.', 'Weka kiasi kilichopokelewa.'],
  amount_exceeds_balance: ['That is more than the buyer still owes.', 'Kiasi hicho kinazidi deni la mnunuzi.'],
  payment_date_invalid: [
    'A payment must be dated between the agreement and today.',
    'Tarehe ya malipo iwe kati ya tarehe ya mkataba na leo.',
  ],
  payment_already_reversed: ['This receipt is already reversed.', 'Risiti hii imeshafutwa.'],
  invoice_follows_contract: [
    'This invoice belongs to an instalment contract. Receive, reverse or cancel under Contract Selling.',
    'Ankara hii ni ya mkataba wa marejesho. Pokea, futa au ghairi kwenye Mauzo kwa Mkataba.',
  ],
  no_phone: ['The buyer has no phone number.', 'Mnunuzi hana namba ya simu.'],
  invalid_phone: ['The buyer’s phone number is not valid.', 'Namba ya simu ya mnunuzi si sahihi.'],
  out_of_sms_credits: ['There are not enough SMS credits.', 'Salio la SMS halitoshi.'],
} as const;

export type InstalmentRefusal = keyof typeof INSTALMENT_REFUSALS;
