/*
 * Fills a demo company with lending staff, policy settings, products, clients, groups and loan
 * applications. Each person is computed from an index, so names, homes and trades are the same on
 * every run, while most dates are counted back from today. The order of the steps matters:
 * settings and products come first, then clients, then the groups and applications that refer to
 * them. Later steps pick clients by their position in NAMES, so adding, removing or moving a name
 * changes who is blacklisted, grouped or given a loan request.
 */
import * as v from 'valibot';
import { addDays, today } from '#contract/calendar-day.ts';
import { asOf } from '#contract/clock.ts';
import type { LoanApplication } from '#contract/microfinance/applications/application.ts';
import type { Client, ClientStatus } from '#contract/microfinance/clients/client.ts';
import { backdate, defineDemo, type DemoCompany } from '#server/platform/demo.ts';
import type { SignedIn } from '#server/platform/signed-in.ts';
import { clientInput } from './clients/client-input.ts';
import { editClient, registerClient } from './clients/client-register.ts';
import { applications, clients, products } from './records.ts';

type Trade = [employmentStatus: string, occupation: string, workplace: string, monthlyIncome: number];

/**
 * Handed out by index modulo 7, while HOMES goes by modulo 5. The 30 names and 5 first clients
 * make 35 people, so each pairing of trade and home occurs exactly once.
 */
const TRADES: Trade[] = [
  ['business_owner', 'Shopkeeper', 'Duka la Baraka', 1_400_000],
  ['self_employed', 'Food vendor', 'Mama Lishe Sokoni', 900_000],
  ['government_employee', 'Teacher', 'Ministry of Education', 1_150_000],
  ['self_employed', 'Tailor', 'Fundi Nguo Bora', 850_000],
  ['private_employee', 'Driver', 'Safari Movers Ltd', 950_000],
  ['farmer', 'Farmer', 'Maize and beans', 780_000],
  ['business_owner', 'Grain trader', 'Nafaka Store', 2_600_000],
];

/** Women and men by turns. The last three still await their KYC, and the one before them is blacklisted. */
const NAMES = `Mwanaidi Salum, Baraka Mollel, Zawadi Kimaro, Hamisi Mgaya, Upendo Lyimo, Juma Kondo, Rehema Msuya,
  Daudi Laizer, Halima Mbwana, Emmanuel Shirima, Tumaini Massawe, Saidi Ngonyani, Faraja Mwakasege, Elias Kileo,
  Saida Chande, Godfrey Urio, Eliza Mahenge, Rashidi Mtoro, Subira Kessy, Lomayani Sirikwa, Mariamu Ally,
  Petro Sanga, Agnes Minja, Yusufu Kipingu, Winfrida Temba, Omari Mkumba, Pendo Nnko, Isaya Kaaya, Asha Mtambo,
  Frank Mwita`.split(/,\s+/);

/** The lender's first clients. Only production moves a client on to such a status. */
const FIRST_CLIENTS: [name: string, status: ClientStatus][] = [
  ['Neema Swai', 'dormant'],
  ['Abdallah Mketo', 'closed'],
  ['Joyce Komba', 'dormant'],
  ['Simon Marwa', 'approved'],
  ['Zainabu Hoza', 'rejected'],
];

/**
 * Region, district, ward and village. The region decides the branch and officer in
 * registerClients, and the ward decides the group in the fill step, so changing either moves
 * people.
 */
const HOMES = [
  ['Dar es Salaam', 'Ilala', 'Buguruni', 'Malapa'],
  ['Dar es Salaam', 'Kinondoni', 'Kijitonyama', 'Mwenge'],
  ['Arusha', 'Arusha', 'Kaloleni', 'Mashariki'],
  ['Dar es Salaam', 'Temeke', 'Tandika', 'Maguruwe'],
  ['Arusha', 'Arumeru', 'Akheri', 'Patandi'],
];

/**
 * The workplace text lands in a different field by employment: a teacher's in employerName, a
 * farmer's crops in farmProduce, and a shopkeeper's or tailor's in businessName, the fallback.
 */
function workFields([employmentStatus, occupation, workplace, monthlyIncome]: Trade) {
  const placeField = { government_employee: 'employerName', private_employee: 'employerName', farmer: 'farmProduce' };
  const field = new Map(Object.entries(placeField)).get(employmentStatus) ?? 'businessName';
  return { employmentStatus, occupation, monthlyIncome, [field]: workplace };
}

/**
 * The name can be given apart from the index, which lets registerFirstClients use indexes beyond
 * the end of NAMES.
 */
function personAt(index: number, name = NAMES[index]) {
  const [firstName, lastName] = name?.split(' ') ?? [];
  const [region, district, ward, village] = HOMES[index % HOMES.length] ?? [];
  const trade = TRADES[index % TRADES.length];
  // Birthdays lie 293 days apart, from February 1974 for index 0 to 2001 for index 34, the last
  // one used.
  const dateOfBirth = addDays('1974-02-11', index * 293);
  // Stays at six digits for all 35 people, from 310420 to 579666, and differs for each. The
  // national ID thus has 20 digits and the phone number 12, without duplicates.
  const serial = String(310_420 + index * 7919);
  // Some people are made to differ. Business owners fall on indexes 0, 6, 7, 13 and so on, so the
  // first one's licence ran out 60 days ago and the next one's has 60 days left. Index 9 has an
  // identity document that expired 40 days ago. Spreading false or undefined adds no fields, so
  // other people simply lack these.
  return {
    firstName,
    lastName,
    gender: index % 2 === 0 ? 'female' : 'male',
    maritalStatus: index % 3 === 0 ? 'single' : 'married',
    dateOfBirth,
    nationalIdType: 'nida',
    nationalId: `${dateOfBirth.replaceAll('-', '')}141210${serial}`,
    phoneNumber: `255${['754', '713', '784', '655'][index % 4]}${serial}`,
    region,
    district,
    ward,
    village,
    ...(trade && workFields(trade)),
    ...(trade?.[0] === 'business_owner' && {
      businessLicenseNumber: `BL-${serial}`,
      businessLicenseExpiry: addDays(today(), index * 20 - 60),
    }),
    ...(index === 9 && { nationalIdExpiry: addDays(today(), -40) }),
    nextOfKinName: `${index % 2 === 0 ? 'Musa' : 'Grace'} ${lastName}`,
    nextOfKinRelationship: index % 3 === 0 ? 'sibling' : 'spouse',
    nextOfKinPhone: `255767${serial}`,
  };
}

/**
 * These clients join weekly from 270 to 242 days ago, before the first of NAMES at 232 days. All
 * belong to the company's branchId, whatever region personAt gives them.
 */
function registerFirstClients({ context, branchId }: DemoCompany): void {
  for (const [place, [name, status]] of FIRST_CLIENTS.entries()) {
    // Counting on from NAMES.length gives indexes 30 to 34, which keeps IDs and phone numbers
    // apart from those of the other clients.
    const draft = v.parse(clientInput, { ...personAt(NAMES.length + place, name), branchId });
    asOf(new Date(`${addDays(today(), 7 * place - 270)}T09:00+03:00`), () => {
      const { clientId } = registerClient(context, draft);
      // Written straight to the collection, because the shape for client changes accepts no status
      // but active.
      clients.update(context, clientId, { status, kycStatus: status === 'rejected' ? 'rejected' : 'verified' });
    });
  }
}

/**
 * Registers NAMES in order and answers the clients in that same order, which the fill step relies
 * on when it picks them by position.
 */
async function registerClients(company: DemoCompany, darOfficer: SignedIn, arushaOfficer: SignedIn) {
  const registered: Client[] = [];
  for (const index of NAMES.keys()) {
    const person = personAt(index);
    // People from Arusha go to the Arusha branch and its officer, and all others to the Dar es
    // Salaam pair.
    const [officer, branchId] =
      person.region === 'Arusha' ? [arushaOfficer, company.arushaBranchId] : [darOfficer, company.branchId];
    const draft = { ...person, branchId, loanOfficerUserId: officer.member.userId };
    // A new client a week, each before their first loan.
    const registeredOn = addDays(today(), 7 * index - 232);
    // The clock is set back for the registration and the activation alike. The offset in the time
    // fixes it at nine in the morning in East Africa, whatever zone the server runs in.
    const client = asOf(new Date(`${registeredOn}T09:00+03:00`), () => {
      const added = registerClient(officer.context, v.parse(clientInput, draft));
      // Indexes 0 to 26 become active, and 27 to 29 stay as registered. The edit runs in the
      // company's context, not the officer's.
      if (index < NAMES.length - 3) editClient(company.context, added.clientId, { status: 'active' });
      return added;
    });
    // Index 26, who has just been made active. The request is awaited after asOf has returned,
    // since the callback given to asOf is synchronous.
    if (index === NAMES.length - 4) {
      await company.api.post(`/api/mf/clients/${client.clientId}/blacklist`, { reason: 'Forged payslips' });
    }
    // Holds the record as registerClient answered it, so read a client's present status from the
    // collection and not from this list.
    registered.push(client);
  }
  return registered;
}

/**
 * Gives one client an entry in each profile list. The keys are the last part of the route, so
 * renaming one changes the address it is posted to.
 */
async function fillProfile({ api }: SignedIn, { clientId }: Client) {
  const entries = {
    dependents: { fullName: 'Imani Salum', relationship: 'child', dateOfBirth: '2014-06-02' },
    assets: { description: 'Shop stock and shelving', assetType: 'business_stock', estimatedValue: 3_200_000 },
    liabilities: { creditor: 'Tushikamane SACCOS', outstandingAmount: 450_000, monthlyPayment: 75_000 },
    visits: { visitDate: addDays(today(), -12), visitType: 'business', findings: 'Well stocked, steady trade.' },
    characterReferences: { fullName: 'Mzee Athumani Kombo', relationship: 'local_leader', phoneNumber: '0715220418' },
  };
  for (const [list, entry] of Object.entries(entries))
    await api.post(`/api/mf/clients/${clientId}/profile/${list}`, entry);
}

/**
 * The first three people become chairperson, secretary and treasurer, and the rest are added as
 * members one by one. With the five people each ward supplies, that makes three officers and two
 * members.
 */
async function formGroup({ api, member }: SignedIn, groupName: string, meetingLocation: string, people: Client[]) {
  const [chairpersonClientId, secretaryClientId, treasurerClientId, ...others] = people.map(({ clientId }) => clientId);
  const { groupId } = await api.post<{ groupId: string }>('/api/mf/groups', {
    groupName,
    meetingLocation,
    formationDate: addDays(today(), -400),
    meetingFrequency: 'weekly',
    meetingDay: 'tuesday',
    loanOfficerUserId: member.userId,
    chairpersonClientId,
    secretaryClientId,
    treasurerClientId,
  });
  for (const clientId of others) await api.post(`/api/mf/groups/${groupId}/members`, { clientId });
}

/**
 * The steps are route names parted by spaces, posted in that order once the application exists. An
 * empty string leaves it as submitted.
 */
type Request = [
  product: string,
  amount: number,
  months: number,
  purposeCategory: string,
  purpose: string,
  steps: string,
];

/**
 * The position of a row decides both its client, counted from index 20, and its submission date.
 * The last row is also used a second time, for the application that is deleted.
 */
const REQUESTS: Request[] = [
  ['Mkopo wa Biashara', 2_500_000, 9, 'business', 'Stock for the season', 'appraise reject'],
  ['Mkopo wa Mshahara', 1_800_000, 12, 'education', 'School fees for two children', 'appraise approve'],
  ['Mkopo wa Mali', 3_400_000, 18, 'business', 'A motorcycle for deliveries', 'appraise'],
  ['Mkopo wa Biashara', 450_000, 3, 'business', 'A second sewing machine', 'appraise'],
  ['Mkopo wa Kilimo', 900_000, 6, 'agriculture', 'Seed and fertiliser', ''],
  ['Mkopo wa Biashara', 600_000, 3, 'business', 'Rice and cooking oil in bulk', ''],
];

const GUARANTOR = {
  firstName: 'Joseph',
  lastName: 'Mrema',
  nationalId: '19790822231040000219',
  phoneNumber: '0756481203',
  relationship: 'sibling',
  occupation: 'Mechanic',
};

/**
 * Worth more than the 3,400,000 asked for in the asset loan, which comes to about 81% of this
 * value.
 */
const MOTORCYCLE = {
  type: 'vehicle',
  description: 'Motorcycle, 150 cc',
  registrationNumber: 'MC 482 DKT',
  estimatedValue: 4_200_000,
};

/** Answers the application's path. */
async function apply({ api, context }: DemoCompany, client: Client, request: Request): Promise<string> {
  const [name, requestedAmount, requestedDuration, purposeCategory, purpose, steps] = request;
  const product = products.findBy(context, { name });
  const terms = { productId: product?.productId, requestedAmount, requestedDuration, purposeCategory, purpose };
  const { applicationId } = await api.post<LoanApplication>('/api/mf/applications', {
    ...terms,
    clientId: client.clientId,
  });
  // Guarantor and collateral are attached before the steps run, so a step that counts them finds
  // them in place.
  if (product?.requiresGuarantor) await api.post('/api/mf/guarantors', { ...GUARANTOR, applicationId });
  if (product?.requiresCollateral) await api.post('/api/mf/collateral', { ...MOTORCYCLE, applicationId });

  // A request that ends in rejection gets findings to match: heavy debts, a low score and a
  // recommendation to decline. The same findings go with each step, though the reason speaks of
  // debts even for a good request.
  const isWeak = steps.includes('reject');
  const findings = {
    monthlyIncome: client.monthlyIncome,
    monthlyDebtPayments: isWeak ? 380_000 : 0,
    cashFlowScore: isWeak ? 34 : 76,
    recommendedAmount: isWeak ? 0 : requestedAmount,
    officerRecommendation: isWeak ? 'decline' : 'approve',
    riskGrade: isWeak ? 'high' : 'low',
    reason: 'Other debts already take too much of the income.',
  };
  const path = `/api/mf/applications/${applicationId}`;
  // Splitting an empty string gives one empty step; the filter drops it, so nothing is posted for
  // a request without steps.
  for (const step of steps.split(' ').filter(Boolean)) await api.post(`${path}/${step}`, findings);
  // Runs from 6 days ago for the first request to yesterday for the last. indexOf compares by
  // identity, so the caller must pass a row of REQUESTS itself; a copy would give -1 and a date 7
  // days back.
  const submittedAt = `${addDays(today(), REQUESTS.indexOf(request) - REQUESTS.length)}T08:20:00.000Z`;
  applications.update(context, applicationId, { submittedAt });
  backdate(context, applicationId, submittedAt);
  return path;
}

export const borrowersDemo = defineDemo({
  name: 'microfinance-borrowers',
  async fill(company) {
    // The address uses only the first name, so two people hired here need different first names.
    const hire = (fullName: string, role: string) =>
      company.addMember({ fullName, email: `${fullName.split(' ')[0]?.toLowerCase()}@mikopo.test`, roles: [role] });
    const darOfficer = hire('Salma Kibwana', 'loan_officer');
    const arushaOfficer = hire('Lazaro Meela', 'loan_officer');
    const manager = hire('Beatrice Ngowi', 'branch_manager');

    // Set before any product or application exists, so that those are made under these limits. The
    // staff profiles carry no approvalLimit, which leaves the personal cap in requireAuthority
    // off.
    await company.api.patch('/api/tenants/settings', {
      mfPolicyLoanOfficerMax: 500_000,
      mfPolicyBranchManagerMax: 3_000_000,
      mfPolicyCreditCommitteeMax: 10_000_000,
      mfPolicyDefaultRate: 24,
      mfPolicyProcessingFee: 2,
      mfStaffProfiles: [
        { userId: darOfficer.member.userId, branchId: company.branchId },
        { userId: manager.member.userId, branchId: company.branchId },
        { userId: arushaOfficer.member.userId, branchId: company.arushaBranchId },
      ],
    });
    await company.api.post('/api/mf/products/seed', {});
    const assetLoan = products.findBy(company.context, { name: 'Mkopo wa Mali' });
    // Sends the whole seeded product back with a few fields replaced. The overrides must follow
    // the spread, or the seeded values would win.
    await company.api.put(`/api/mf/products/${assetLoan?.productId}`, {
      ...assetLoan,
      // Sent back, its two languages would be joined.
      description: undefined,
      feeCollectionMethod: 'amortized',
      editReason: 'The fee is spread over the instalments',
    });

    registerFirstClients(company);
    const all = await registerClients(company, darOfficer, arushaOfficer);
    // The first 25 clients give each of the five wards exactly five people. The cut leaves out the
    // blacklisted client and those still awaiting KYC; two wards get no group.
    const living = (ward: string) => all.slice(0, 25).filter((client) => client.ward === ward);
    await formGroup(darOfficer, 'Umoja wa Buguruni', 'Soko la Buguruni', living('Buguruni'));
    await formGroup(darOfficer, 'Tujikomboe Mwenge', 'Ofisi ya Kata, Kijitonyama', living('Kijitonyama'));
    await formGroup(arushaOfficer, 'Wakulima wa Akheri', 'Soko la Tengeru', living('Akheri'));
    if (all[0]) await fillProfile(darOfficer, all[0]);
    // Clients 20 to 25 get one request each, all of them active and none blacklisted.
    for (const [index, request] of REQUESTS.entries()) {
      const client = all[20 + index];
      if (client) await apply(company, client, request);
    }
    // Client 25 submits the last request again, and this second application is deleted at once,
    // leaving the first in place.
    const [client, request] = [all[25], REQUESTS[5]];
    if (client && request) {
      await company.api.send('DELETE', await apply(company, client, request), { reason: 'Entered twice' });
    }
  },
});
