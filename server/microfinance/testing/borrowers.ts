/*
 * Sets up microfinance clients, products and applications for tests by sending requests to the API
 * as a signed-in company. The helpers build on one another: a new client is activated, and its id
 * joins a product's id in an application that is then appraised.
 */
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { LoanProduct } from '#contract/microfinance/applications/product.ts';
import type { Client } from '#contract/microfinance/clients/client.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { STANDARD_PRODUCTS } from '../products/standard-products.ts';

export function newBorrower({ api }: SignedIn, details: Partial<Client> = {}): Promise<Client> {
  // The caller's details are spread last, so they replace the defaults field by field.
  return api.post('/api/mf/clients', { firstName: 'Asha', lastName: 'Mrisho', phoneNumber: '0754111222', ...details });
}

export async function activeBorrower(company: SignedIn, details: Partial<Client> = {}): Promise<Client> {
  const { clientId } = await newBorrower(company, details);
  return company.api.put(`/api/mf/clients/${clientId}`, { status: 'active' });
}

/** By default "Mkopo wa Biashara": 2% a month flat with a 2% upfront fee, from 100,000 and for up to 12 months. */
export function offeredProduct({ api }: SignedIn, changes: Partial<LoanProduct> = {}): Promise<LoanProduct> {
  return api.post('/api/mf/products', { ...STANDARD_PRODUCTS[0], ...changes });
}

/**
 * With the default product, 600,000 over 3 months costs 200,000 + 12,000 = 212,000 a month. Added
 * to debts of 88,000 that is 300,000, or 30% of the income.
 */
const FINDINGS = {
  monthlyIncome: 1_000_000,
  monthlyDebtPayments: 88_000,
  cashFlowScore: 70,
  recommendedAmount: 600_000,
  officerRecommendation: 'approve',
  riskGrade: 'low',
};

/** For 600,000 over 3 months. */
export async function appraisedApplication(company: SignedIn, product: Partial<LoanProduct> = {}) {
  // The awaits run in order, so the product is requested only once the client is active.
  const [{ clientId }, { productId }] = [await activeBorrower(company), await offeredProduct(company, product)];
  const terms = { clientId, productId, requestedAmount: 600_000, requestedDuration: 3 };
  const { applicationId } = await company.api.post<LoanApplication>('/api/mf/applications', terms);
  const path = `/api/mf/applications/${applicationId}`;
  return { ...(await company.api.post<LoanApplication>(`${path}/appraise`, FINDINGS)), path };
}

export const GUARANTOR = {
  firstName: 'Joseph',
  lastName: 'Mrema',
  nationalId: 'AB123456',
  phoneNumber: '0756481203',
  occupation: 'Mechanic',
};
