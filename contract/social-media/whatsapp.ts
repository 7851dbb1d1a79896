import type { Words } from '../wording.ts';

/** The message templates that the system sends, by their names at Meta. */
export const WA_REQUIRED_TEMPLATES: Record<string, readonly [label: Words, description: Words]> = {
  invoice_document: [
    ['Invoice Document', 'Hati ya Ankara'],
    ['Send invoice PDFs to customers', 'Tuma PDF za ankara kwa wateja'],
  ],
  invoice_document_pay: [
    ['Invoice + Pay Link', 'Ankara na Kiungo cha Malipo'],
    ['Send invoice PDFs with a payment link', 'Tuma PDF za ankara zenye kiungo cha malipo'],
  ],
  invoice_pay_reminder: [
    ['Invoice Pay Reminder', 'Kikumbusho cha Ankara'],
    ['Payment reminder with invoice attachment', 'Kikumbusho cha malipo chenye ankara'],
  ],
  quotation_document: [
    ['Quotation Document', 'Hati ya Nukuu'],
    ['Send quotation PDFs', 'Tuma PDF za nukuu'],
  ],
  receipt_document: [
    ['Receipt Document', 'Hati ya Risiti'],
    ['Send receipt PDFs', 'Tuma PDF za risiti'],
  ],
  statement_document: [
    ['Statement Document', 'Taarifa ya Akaunti'],
    ['Send customer statements', 'Tuma taarifa za akaunti za wateja'],
  ],
  document_delivery: [
    ['Document Delivery', 'Utumaji wa Hati'],
    ['Generic PDF delivery', 'Utumaji wa PDF yoyote'],
  ],
  payment_link_reminder: [
    ['Payment Link Reminder', 'Kikumbusho cha Kiungo cha Malipo'],
    ['Share secure payment links', 'Tuma viungo salama vya malipo'],
  ],
  payment_reminder: [
    ['Payment Reminder', 'Kikumbusho cha Malipo'],
    ['Remind overdue invoices', 'Kumbusha ankara zilizochelewa'],
  ],
  payment_received: [
    ['Payment Received', 'Malipo Yamepokelewa'],
    ['Confirm received payments', 'Thibitisha malipo yaliyopokelewa'],
  ],
  fiscal_receipt: [
    ['TRA Fiscal Receipt', 'Risiti ya TRA'],
    ['Send TRA VFD receipts', 'Tuma risiti za TRA VFD'],
  ],
  order_confirmation: [
    ['Order Confirmation', 'Uthibitisho wa Oda'],
    ['Confirm new orders', 'Thibitisha oda mpya'],
  ],
  order_status_update: [
    ['Order Status Update', 'Hali ya Oda'],
    ['Update order status changes', 'Julisha mabadiliko ya hali ya oda'],
  ],
  delivery_dispatch: [
    ['Delivery Dispatch', 'Mzigo Umetumwa'],
    ['Notify delivery dispatches', 'Julisha mizigo iliyotumwa'],
  ],
  payslip_ready: [
    ['Payslip Ready', 'Payslip Tayari'],
    ['Notify payslip availability', 'Julisha kuwa payslip iko tayari'],
  ],
  appointment_reminder: [
    ['Appointment Reminder', 'Kikumbusho cha Miadi'],
    ['Remind upcoming appointments', 'Kumbusha miadi ijayo'],
  ],
  customer_welcome: [
    ['Customer Welcome', 'Karibu Mteja'],
    ['Welcome new customers', 'Karibisha wateja wapya'],
  ],
  subscription_renewal_reminder: [
    ['Subscription Renewal', 'Kuhuisha Usajili'],
    ['Remind subscription renewals', 'Kumbusha kuhuisha usajili'],
  ],
  account_welcome: [
    ['Account Welcome', 'Karibu Mtumiaji'],
    ['Welcome new users', 'Karibisha watumiaji wapya'],
  ],
  loan_approved: [
    ['Loan Approved', 'Mkopo Umeidhinishwa'],
    ['Confirm approved loans', 'Thibitisha mikopo iliyoidhinishwa'],
  ],
  loan_disbursed: [
    ['Loan Disbursed', 'Mkopo Umetolewa'],
    ['Notify loan disbursement details', 'Julisha taarifa za utoaji wa mkopo'],
  ],
  loan_repayment_due: [
    ['Loan Repayment Due', 'Rejesho Linadaiwa'],
    ['Microfinance repayment reminders', 'Vikumbusho vya marejesho ya mikopo'],
  ],
  loan_repayment_received: [
    ['Loan Payment Received', 'Rejesho Limepokelewa'],
    ['Confirm loan repayments', 'Thibitisha marejesho ya mikopo'],
  ],
  loan_overdue_notice: [
    ['Loan Overdue Notice', 'Mkopo Umechelewa'],
    ['Microfinance overdue notices', 'Taarifa za mikopo iliyochelewa'],
  ],
};
