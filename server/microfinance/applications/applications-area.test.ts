/*
 * Tests the way of a loan application through the HTTP routes, from filing to payout, with its
 * guarantors and collateral. Each test builds its own company, so settings, members and records
 * are not shared between them. Most of the refusals are matched by error code, which also fixes
 * the order in which the checks run. The loan from appraisedApplication is 600,000 over three
 * months, and the ceilings and expected sums below are chosen around that amount.
 */
import { expect, test } from 'vitest';
import type { Collateral, Guarantor } from '#contract/microfinance/applications/application.ts';
import { addBranch } from '#server/platform/company/locations.ts';
import { testCompany } from '#server/platform/testing/test-company.ts';
import { changeLog } from '../change-log.ts';
import { products } from '../records.ts';
import { activeBorrower, appraisedApplication, GUARANTOR, newBorrower, offeredProduct } from '../testing/borrowers.ts';

const SETTINGS = '/api/tenants/settings';

// Each row gives policy settings, product settings and the level expected for 600,000. A ceiling
// includes its own amount, and a lower limit on the product beats the policy's. With a ceiling for
// the branch manager alone, the level still rises past the manager to the credit committee. In the
// last row the director's 900,000 would be enough, but the board's threshold of 500,000 decides.
test.each([
  ['nothing is limited', {}, {}, 'loan_officer'],
  ['the amount is the ceiling itself', { mfPolicyLoanOfficerMax: 600_000 }, {}, 'loan_officer'],
  ["it passes the policy's ceiling", { mfPolicyLoanOfficerMax: 500_000 }, {}, 'branch_manager'],
  ["it passes the product's", { mfPolicyLoanOfficerMax: 900_000 }, { loanOfficerLimit: 500_000 }, 'branch_manager'],
  ['only a higher level is limited', { mfPolicyBranchManagerMax: 500_000 }, {}, 'credit_committee'],
  ['the board must decide', { mfPolicyDirectorMax: 900_000, mfPolicyBoardRequiredAbove: 500_000 }, {}, 'board'],
])('the approval level when %s', async (_, policy, product, requiredApprovalLevel) => {
  const company = await testCompany();
  await company.api.patch(SETTINGS, policy);
  expect(await appraisedApplication(company, product)).toMatchObject({ requiredApprovalLevel, dtiRatio: 30 });
});

test('the level and the member’s own limit decide who approves, and a loan is paid out once', async () => {
  const company = await testCompany();
  const as = (role: string) => company.addMember({ roles: [role] });
  // Two branch managers share a role, so that a personal approval limit is the one difference
  // between them.
  const [officer, limited, manager] = [as('loan_officer'), as('branch_manager'), as('branch_manager')];
  const mfStaffProfiles = [{ userId: limited.member.userId, approvalLimit: 500_000 }];
  await company.api.patch(SETTINGS, { mfPolicyLoanOfficerMax: 500_000, mfStaffProfiles });
  const { path } = await appraisedApplication(company);

  // The application is appraised but not approved, so the status stops even a member who may pay
  // out.
  await expect(manager.api.post(`${path}/disburse`, {})).rejects.toMatchObject({ error: 'invalid_status' });
  // The role in the body must have no effect: authority comes from the signed-in member.
  await expect(officer.api.post(`${path}/approve`, { role: 'owner' })).rejects.toMatchObject({
    error: 'approval_level_too_low',
  });
  // The level is high enough here, but 600,000 is above this member's own 500,000.
  await expect(limited.api.post(`${path}/approve`, {})).rejects.toMatchObject({ error: 'above_approval_limit' });
  await manager.api.post(`${path}/approve`, {});

  await expect(officer.api.post(`${path}/disburse`, {})).rejects.toMatchObject({ status: 403 });
  // Again the body names somebody else, and the loan must still record the member who called. A
  // fee of 12,000 leaves 588,000, and three installments of 212,000 make 636,000, which is 36,000
  // of interest.
  expect(await manager.api.post(`${path}/disburse`, { disbursedByUserId: 'someone-else' })).toMatchObject({
    loan: { netDisbursed: 588_000, installmentAmount: 212_000, disbursedByUserId: manager.member.userId },
  });
  await expect(manager.api.post(`${path}/disburse`, {})).rejects.toMatchObject({ error: 'already_disbursed' });
});

test('an application is refused for a client who may not borrow, or terms outside the product', async () => {
  const company = await testCompany();
  const { api } = company;
  // One borrower still awaits approval of the identity check, one is about to be blacklisted, and
  // one may borrow.
  const [waiting, listed, sound] = [
    await newBorrower(company),
    await activeBorrower(company),
    await activeBorrower(company),
  ];
  await api.post(`/api/mf/clients/${listed.clientId}/blacklist`, { reason: 'Fraud' });
  const [{ productId }, retired] = [await offeredProduct(company), await offeredProduct(company)];
  await api.patch(`/api/mf/products/${retired.productId}/deactivate`, {});
  // The defaults make an acceptable application, so each case below fails through the one thing it
  // changes.
  const apply = (changes: object) =>
    api.post('/api/mf/applications', {
      clientId: sound.clientId,
      productId,
      requestedAmount: 600_000,
      requestedDuration: 3,
      ...changes,
    });

  for (const [changes, error] of [
    [{ clientId: waiting.clientId }, 'kyc_pending'],
    [{ clientId: listed.clientId }, 'client_blacklisted'],
    [{ productId: retired.productId }, 'product_inactive'],
    [{ requestedAmount: 99_999 }, 'amount_out_of_range'],
    [{ requestedDuration: 53, requestedDurationUnit: 'weeks' }, 'term_out_of_range'],
  ] as const) {
    await expect(apply(changes)).rejects.toMatchObject({ error });
  }
  // The longest term accepted, one week under the refused 53. It also leaves an application that
  // uses the product, which the deletion below depends on.
  await apply({ requestedDuration: 52, requestedDurationUnit: 'weeks' });
  await expect(api.delete(`/api/mf/products/${productId}`)).rejects.toMatchObject({ error: 'product_in_use' });
});

// Each missing piece of security is added in turn, and the error moves on to the next demand, so
// the order of the steps is part of the test.
test('required security must stand at the approval and at the payout', async () => {
  const company = await testCompany();
  const { api } = company;
  await api.patch(SETTINGS, { mfPolicyLtvMax: 60 });
  const demands = { requiresGuarantor: true, requiresCollateral: true, collateralTypes: ['vehicle'] };
  const { path, applicationId } = await appraisedApplication(company, demands);
  const approve = () => api.post(`${path}/approve`, {});
  const pledge = (type: string) =>
    api.post<Collateral>('/api/mf/collateral', {
      applicationId,
      type,
      description: 'Pledged',
      estimatedValue: 500_000,
    });

  await expect(approve()).rejects.toMatchObject({ error: 'guarantors_required' });
  const { guarantorId } = await api.post<Guarantor>('/api/mf/guarantors', { ...GUARANTOR, applicationId });
  // Livestock is not among the product's collateral types, so it does not meet the demand.
  await pledge('livestock');
  await expect(approve()).rejects.toMatchObject({ error: 'collateral_required' });
  await pledge('vehicle');
  // One vehicle of 500,000 against a loan of 600,000 is 120 percent. The second brings the
  // vehicles to 1,000,000, which is 60 percent, the ceiling itself.
  await expect(approve()).rejects.toMatchObject({ error: 'ltv_too_high' });
  await pledge('vehicle');
  await approve();

  // The approval stands, but the payout checks security again and finds the guarantor gone.
  await api.patch(`/api/mf/guarantors/${guarantorId}/status`, { status: 'declined' });
  await expect(api.post(`${path}/disburse`, {})).rejects.toMatchObject({ error: 'guarantors_required' });
});

test('new terms undo an approval and are logged; a paid-out application keeps its terms', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { path, applicationId } = await appraisedApplication(company);
  await api.post(`${path}/approve`, {});
  // The purpose is not one of the terms, so the approval survives.
  expect(await api.put(path, { purpose: 'Stock', editReason: 'Left out' })).toMatchObject({ status: 'approved' });
  const reopened = await api.put(path, { requestedAmount: 900_000, editReason: 'Asked for more' });
  expect(reopened).toMatchObject({ status: 'submitted', reopened: true });
  // The cleared fields must be absent from the answer, not present with an empty value.
  expect(reopened).not.toHaveProperty('approvedAt');
  expect(changeLog.list(context, { entityId: applicationId }).at(-1)).toMatchObject({
    reason: 'Asked for more',
    previousValues: expect.stringContaining('"requestedAmount":600000'),
  });

  const paid = await appraisedApplication(company);
  await api.post(`${paid.path}/approve`, {});
  // The product changes between approval and payout. The loan must keep the 24 percent and the fee
  // agreed at approval, so the net amount is still 588,000.
  products.update(context, paid.productId, { interestRatePerAnnum: 36, processingFeeValue: 5 });
  const earlier = await api.post(`${paid.path}/mark-disbursed`, { disbursementDate: '2025-01-15' });
  const agreed = { interestRatePerAnnum: 24, netDisbursed: 588_000 };
  expect(earlier).toMatchObject({ loan: { maturityDate: '2025-04-15', ...agreed } });
  await expect(api.put(paid.path, { requestedDuration: 6, editReason: 'Longer' })).rejects.toMatchObject({
    status: 409,
  });
});

test('a consent code is good once, five wrong tries spend it, and only five are sent in ten minutes', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { applicationId } = await appraisedApplication(company);
  const { guarantorId } = await api.post<Guarantor>('/api/mf/guarantors', { ...GUARANTOR, applicationId });
  const verify = (otp?: string) => api.post(`/api/mf/guarantors/${guarantorId}/consent/otp/verify`, { otp });
  // Reads the code out of the newest message in the outbox, as the guarantor would. It gives
  // undefined if that message holds no six digits after the word.
  async function sendCode() {
    await api.post(`/api/mf/guarantors/${guarantorId}/consent/otp/send`, {});
    return /msimbo (\d{6})/.exec(context.outbox.messages().at(-1)?.text ?? '')?.[1];
  }

  const spent = await sendCode();
  // Five single letters make five tries, and none can match a code of six digits.
  for (const wrong of 'abcde') await expect(verify(wrong)).rejects.toMatchObject({ error: 'invalid_otp' });
  // The right code comes too late, because the wrong tries have used it up.
  await expect(verify(spent)).rejects.toMatchObject({ error: 'otp_expired' });
  const code = await sendCode();
  expect(await verify(code)).toMatchObject({ status: 'confirmed', consentMethod: 'otp' });
  await expect(verify(code)).rejects.toMatchObject({ error: 'otp_expired' });

  // The two codes sent above do not count towards the limit at this point: five more go out, and
  // the sixth is refused.
  for (let sent = 0; sent < 5; sent += 1) await sendCode();
  await expect(sendCode()).rejects.toMatchObject({ status: 429 });
});

test('added files join those of the collateral, which another branch does not see', async () => {
  const company = await testCompany();
  const { api, context } = company;
  const { applicationId, clientId } = await appraisedApplication(company);
  const item = { applicationId, type: 'land', description: 'Plot', estimatedValue: 1, photoUrls: ['/a.png'] };
  const path = `/api/mf/collateral/${(await api.post<Collateral>('/api/mf/collateral', item)).collateralId}`;
  // Sending one file must add to the stored list and not replace it.
  expect(await api.put(path, { photoUrls: ['/b.png'] })).toMatchObject({ photoUrls: ['/a.png', '/b.png'] });
  const register = await api.send('GET', `/api/mf/collateral/export?clientId=${clientId}&format=csv`);
  expect(await register.text()).toContain('Land,Plot,Asha Mrisho');

  const branchIds = [addBranch(context, { name: 'Mwanza' }).branchId];
  // This manager has the role but belongs to another branch, so what is tested is the scope and
  // not the right.
  const outsider = company.addMember({ roles: ['branch_manager'], accessAllBranches: false, branchIds });
  expect(await outsider.api.get('/api/mf/collateral')).toEqual({ collateral: [] });
  expect(await outsider.api.get('/api/mf/audit-logs?entityType=collateral')).toEqual({ logs: [] });
  // The answer is not found, not forbidden, so it does not reveal that the item exists.
  await expect(outsider.api.put(path, { description: 'Mine' })).rejects.toMatchObject({ status: 404 });
});
