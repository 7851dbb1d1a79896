/*
 * Records farmers, contracts and field visits from forms whose fields are keyed by their labels.
 * namedFarmer turns what was typed into a farmerId and farmerName, which contracts and visits
 * store as their own copy, so updateFarmer has to carry a new name into those records. The raw
 * details are kept beside the parsed fields, and later forms are merged over them.
 */
import { today } from '#contract/calendar-day.ts';
import type { Details } from '#contract/farming/scheme.ts';
import { isSameName } from '#contract/name-key.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { choiceIn, dayIn, figureIn, refuseDetail, requiredDetail } from './read-details.ts';
import {
  type ContractRecord,
  contracts,
  type FarmerRecord,
  farmers,
  inputIssues,
  intakes,
  settlements,
  visits,
} from './scheme-records.ts';

/**
 * Shared by insert and update, so both derive the fields alike. An empty KYC status becomes
 * Pending, whereas an empty Note still wins over Quick note, because only a missing one falls
 * through.
 */
function profileOf(details: Details) {
  return {
    name: requiredDetail(details, 'Farmer name'),
    phoneNumber: details.Phone,
    region: details.Region,
    crop: details['Primary crop'],
    paymentMethod: details['Payment method'],
    kycStatus: details['KYC status'] || 'Pending',
    note: details.Note ?? details['Quick note'],
    details,
  };
}

export function addFarmer(context: TenantContext, details: Details): FarmerRecord {
  const id = nextNumber(context, 'FRM-');
  return farmers.insert(context, { id, farmerId: id, ...profileOf(details) });
}

export function updateFarmer(context: TenantContext, details: Details): FarmerRecord {
  const known = farmers.get(context, requiredDetail(details, 'Farmer ID'));
  // Earlier details go in first, so a form with just the number and a new phone keeps the name,
  // region and the rest.
  const farmer = farmers.update(context, known.id, profileOf({ ...known.details, ...details }));
  // These collections hold their own copy of the farmer's name, which would otherwise go on
  // showing the old one. A new collection with such a copy belongs in this list.
  for (const records of [contracts, inputIssues, visits, intakes, settlements]) {
    for (const { id } of records.list(context, { farmerId: farmer.id })) {
      records.update(context, id, { farmerName: farmer.name });
    }
  }
  return farmer;
}

function farmersCalled(context: TenantContext, typed: string): FarmerRecord[] {
  return farmers.list(context).filter(({ id, name }) => isSameName(name, typed) || isSameName(id, typed));
}

/** The farmer that a form names, by name or by number. Some forms may bring a new one. */
export function namedFarmer(context: TenantContext, details: Details, { orNew = false } = {}) {
  const typed = requiredDetail(details, 'Farmer');
  const found = farmersCalled(context, typed);
  // This applies even when a new farmer is allowed, since adding one would only make another
  // namesake. The numbers in the message can be typed in the same field, because farmersCalled
  // matches ids as well.
  if (found.length > 1) {
    const numbers = found.map(({ id }) => id).join(' or ');
    refuse(409, 'farmer_ambiguous', [
      `Several farmers are called ${typed}. Enter the farmer's number: ${numbers}.`,
      `Wakulima kadhaa wanaitwa ${typed}. Weka namba ya mkulima: ${numbers}.`,
    ]);
  }
  if (!found[0] && !orNew)
    refuse(404, 'farmer_not_found', [`No farmer is called ${typed}.`, `Hakuna mkulima anayeitwa ${typed}.`]);
  // A farmer added this way has only a name and a crop; profileOf sets the KYC status to Pending.
  const { id, name } = found[0] ?? addFarmer(context, { 'Farmer name': typed, 'Primary crop': details.Crop ?? '' });
  return { farmerId: id, farmerName: name };
}

export function addContract(context: TenantContext, details: Details) {
  // An output or price that was not given is stored as 0, so later sums always have a number to
  // work with.
  return contracts.insert(context, {
    id: nextNumber(context, 'CTR-'),
    ...namedFarmer(context, details, { orNew: true }),
    status: 'active',
    plotLabel: details.Plot,
    crop: details.Crop ?? '',
    targetOutput: figureIn(details, 'Expected output') ?? 0,
    unit: 'kg',
    pricePerUnit: figureIn(details, 'Price per unit') ?? 0,
    pricingRule: details['Pricing rule'],
    recoveryRule: details['Recovery rule'],
    dueDate: dayIn(details, 'Due date'),
    details,
  });
}

export function contractToChange(context: TenantContext, details: Details): ContractRecord {
  // The contract id is trusted only if the contract's farmer has the typed name. Otherwise the
  // search below starts from the named farmer, and an id left over from someone else's contract
  // changes nothing.
  const known = contracts.find(context, details['Contract ID']);
  // The id tells two farmers of one name apart.
  if (known && isSameName(known.farmerName, details.Farmer)) return known;
  const { farmerId, farmerName } = namedFarmer(context, details);
  const id = details['Contract ID'];
  // Without an id, a farmer's single contract is taken, and a second one leads to the refusal.
  // With an id, only that contract among the farmer's own can match.
  const [contract, another] = contracts.list(context, { farmerId }).filter((own) => !id || own.id === id);
  if (another)
    refuse(409, 'contract_ambiguous', [
      `${farmerName} has several contracts. Choose Edit on the one to change.`,
      `${farmerName} ana mikataba kadhaa. Chagua Hariri kwenye ule wa kubadilisha.`,
    ]);
  return (
    contract ??
    refuse(404, 'contract_not_found', [`${farmerName} has no such contract.`, `${farmerName} hana mkataba huo.`])
  );
}

export function updateContract(context: TenantContext, contract: ContractRecord, details: Details) {
  // An empty field skips choiceIn and keeps the present status. The choice is stored in lower
  // case, the form in which other code looks for "active".
  const status =
    details['New status'] &&
    choiceIn(details, 'New status', ['Active', 'Draft', 'Suspended', 'Terminated', 'Completed']);
  // Only missing figures fall back to the contract's own, so a price of 0 really replaces the old
  // price.
  return contracts.update(context, contract.id, {
    status: status ? status.toLowerCase() : contract.status,
    targetOutput: figureIn(details, 'Expected output') ?? contract.targetOutput,
    pricePerUnit: figureIn(details, 'Price per unit') ?? contract.pricePerUnit,
    pricingRule: details['Pricing rule'] ?? contract.pricingRule,
    dueDate: dayIn(details, 'Due date') ?? contract.dueDate,
    details: { ...contract.details, ...details },
  });
}

/** A visit to one of the company's own farms has no farmer. It is the follow-up that was due at its plot. */
export function addVisit(context: TenantContext, details: Details) {
  if (!details.Farmer && !details.Plot)
    refuseDetail('Farmer', [
      'Name the farmer or the plot that was visited.',
      'Taja mkulima au kitalu kilichotembelewa.',
    ]);
  const farmer = details.Farmer ? namedFarmer(context, details, { orNew: true }) : { farmerId: '', farmerName: '' };
  const { farmerId } = farmer;
  // Only a follow-up that is due today or overdue, at the same plot, counts as answered; one due
  // tomorrow stays. The loop runs before the insert, so the new visit keeps its own next day.
  for (const { id, plotLabel, nextFollowUp } of visits.list(context, { farmerId })) {
    const isAnswered = nextFollowUp && nextFollowUp <= today() && isSameName(plotLabel, details.Plot);
    if (isAnswered) visits.update(context, id, { nextFollowUp: undefined });
  }
  return visits.insert(context, {
    id: nextNumber(context, 'VIS-'),
    ...farmer,
    plotLabel: details.Plot,
    stageObserved: details['Stage observed'],
    nextFollowUp: dayIn(details, 'Next follow-up'),
    notes: details['Visit notes'],
    details,
  });
}

/** The farmer's latest visit is followed up. It stays due only if a new day is named. */
export function followUpVisit(context: TenantContext, details: Details) {
  const { farmerId, farmerName } = namedFarmer(context, details);
  const own = visits.list(context, { farmerId });
  // The last in the list is taken as the latest, which relies on the list being in order of entry.
  const visit =
    own.at(-1) ??
    refuse(404, 'visit_not_found', [`${farmerName} has not been visited yet.`, `${farmerName} bado hajatembelewa.`]);
  // The day is read before any visit is touched, so a refused date leaves all follow-ups as they
  // were.
  const nextFollowUp = dayIn(details, 'Next follow-up');
  // The form names only the farmer, so it answers every follow-up that the farmer was waiting for.
  for (const { id } of own) visits.update(context, id, { nextFollowUp: undefined });
  // This comes after the clearing loop, which also blanked this visit, so the new day must be
  // written last. An issue flag of "None" removes the old flag, while a missing one keeps it.
  return visits.update(context, visit.id, {
    stageObserved: details['Crop stage'] ?? visit.stageObserved,
    issueFlag: isSameName(details['Issue flag'], 'None') ? undefined : (details['Issue flag'] ?? visit.issueFlag),
    nextFollowUp,
    notes: details['Updated notes'] ?? visit.notes,
    details: { ...visit.details, ...details },
  });
}
