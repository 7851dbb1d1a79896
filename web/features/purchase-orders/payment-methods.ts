import { lang } from '#core/language.ts';

export function paymentMethods() {
  return [
    { value: 'bank_transfer', label: lang('Bank transfer', 'Uhamisho wa benki') },
    { value: 'cash', label: lang('Cash', 'Fedha taslimu') },
    { value: 'mobile_money', label: lang('Mobile money', 'Pesa kwa simu') },
    { value: 'cheque', label: lang('Cheque', 'Hundi') },
  ];
}
