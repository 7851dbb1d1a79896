/*
 * Keeps the background of a client: lists such as relatives, assets and visits, and the photo and
 * documents on file. Entries of all lists share one collection and carry the name of their list,
 * which also picks the shape that checks them on writing and again on reading. The full profile
 * gathers these with savings, the latest credit report and totals. The routes look the client up
 * within the caller's scope before they read or write anything.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import {
  amount,
  day,
  optionalDay,
  optionalLongText,
  requiredLongText,
  requiredName,
  shortText,
} from '#contract/field-shapes.ts';
import type { FullProfile, ProfileEntries, ProfileList } from '#contract/microfinance/clients/client-profile.ts';
import { lending } from '#contract/microfinance/lending-roles.ts';
import { sumBy } from '#contract/money.ts';
import { getInScope } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { uploadedFile } from '#server/platform/files.ts';
import { reply } from '#server/platform/route.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection, refuseAsMissing } from '#server/platform/store/collection.ts';
import { validate } from '#server/platform/validate.ts';
import { changeRecord, createRecord, logChange } from '../change-log.ts';
import { latestCreditReport } from '../credit/credit-reports.ts';
import { documents, keepClientPhoto, keepFile } from '../files/stored-files.ts';
import { phoneNumber, withReason } from '../input-shapes.ts';
import { clients } from '../records.ts';
import { savingsAccounts } from '../savings/savings-book.ts';
import { presentClient } from './client-register.ts';

const name = requiredName();
const note = v.optional(shortText);

/**
 * One shape for each list, which the type enforces: a new list in the contract does not compile
 * until it has a shape here. The keys also decide which list names a request may use.
 */
const ENTRY_SHAPES: { [List in ProfileList]: v.GenericSchema<unknown, ProfileEntries[List]> } = {
  nextOfKin: v.object({
    firstName: name,
    lastName: name,
    relationship: name,
    phone: phoneNumber,
    address: note,
    nationalId: note,
  }),
  dependents: v.object({ fullName: name, relationship: name, dateOfBirth: optionalDay }),
  assets: v.object({ description: name, assetType: name, estimatedValue: amount }),
  liabilities: v.object({ creditor: name, outstandingAmount: amount, monthlyPayment: v.optional(amount) }),
  visits: v.object({ visitDate: day, visitType: name, findings: requiredLongText }),
  characterReferences: v.object({ fullName: name, relationship: name, phoneNumber, comments: optionalLongText }),
};

/**
 * Only the table's own keys count, so an inherited name such as `toString` is not taken for a
 * list.
 */
const isProfileList = (list: string): list is ProfileList => Object.hasOwn(ENTRY_SHAPES, list);

/**
 * The type names just the fields that all entries share; the details of each list are stored
 * beside them.
 */
const entries = defineCollection<{ entryId: string; clientId: string; list: ProfileList }, 'entryId'>({
  name: 'mf-profile-entries',
  module: 'microfinance',
  noun: 'profile entry',
  idField: 'entryId',
  indexes: ['clientId'],
});

/**
 * Reads all entries of the client, keeps those of one list and parses them again, which gives the
 * details their type. Parsing throws on an entry that does not fit, so a stricter shape can make
 * profiles with older entries unreadable.
 */
function entriesOf<List extends ProfileList>(context: TenantContext, clientId: string, list: List) {
  const shape: v.GenericSchema<unknown, ProfileEntries[List]> = ENTRY_SHAPES[list];
  return entries
    .list(context, { clientId })
    .flatMap((entry) => (entry.list === list ? [{ ...entry, ...v.parse(shape, entry) }] : []));
}

const documentsOf = (context: TenantContext, entityId: string) =>
  documents.list(context, { entityType: 'client', entityId }, { descending: true });

function fullProfile(context: MemberContext, clientId: string): FullProfile {
  // The scope check comes first, so nothing of the profile is read for a caller who may not see
  // the client.
  const client = presentClient(context, getInScope(context, clients, clientId));
  // Assets and liabilities are read once and serve both the lists and the totals. Debts of 300 and
  // 200 outstanding give a total of 500; monthly payments are not part of it.
  const assets = entriesOf(context, clientId, 'assets');
  const liabilities = entriesOf(context, clientId, 'liabilities');
  return {
    client,
    assets,
    liabilities,
    nextOfKin: entriesOf(context, clientId, 'nextOfKin'),
    dependents: entriesOf(context, clientId, 'dependents'),
    visits: entriesOf(context, clientId, 'visits'),
    characterReferences: entriesOf(context, clientId, 'characterReferences'),
    documents: documentsOf(context, clientId),
    savingsAccounts: savingsAccounts
      .list(context, { clientId })
      .map(({ accountNumber, accountType, currentBalance }) => ({
        accountNumber,
        accountType,
        balance: currentBalance,
      })),
    latestCreditReport: latestCreditReport(context, clientId) ?? null,
    totalAssetValue: sumBy(assets, (asset) => asset.estimatedValue),
    totalLiabilityValue: sumBy(liabilities, (liability) => liability.outstandingAmount),
  };
}

const managing = { permission: lending.right('manage_clients') };

/**
 * The side is only used in the description of an identity document, and is the front unless the
 * request says otherwise.
 */
const identitySide = v.object({
  file: uploadedFile,
  side: v.optional(v.picklist(['front', 'back', 'contract']), 'front'),
  documentType: v.picklist(['national_id', 'employment_contract']),
});

export const profileRoutes = [
  serve('GET /mf/clients/:clientId/full-profile', (context) => fullProfile(context, context.params.clientId)),

  serve('POST /mf/clients/:clientId/profile/:list', managing, (context) => {
    const { clientId } = getInScope(context, clients, context.params.clientId);
    const { list } = context.params;
    // The name comes straight from the path, so it has to be checked before it can pick a shape.
    if (!isProfileList(list)) refuseAsMissing('list');
    // The body is checked here and not by the route, because its shape depends on the list in the
    // path.
    const details = validate<object>(ENTRY_SHAPES[list], context.body);
    // Client and list are put last, so that details from the request cannot place the entry with
    // another client or in another list.
    return reply(201, createRecord(context, entries, { ...details, clientId, list }));
  }),

  serve(
    'DELETE /mf/clients/:clientId/profile/:list/:entryId',
    { ...managing, body: v.object(withReason) },
    (context) => {
      const { clientId } = getInScope(context, clients, context.params.clientId);
      // Both ids must match, so an entry of another client counts as missing even when its id is
      // right.
      const entry =
        entries.findBy(context, { clientId, entryId: context.params.entryId }) ?? refuseAsMissing(entries.noun);
      const { entryId } = entry;
      entries.remove(context, entryId);
      const reason = context.body.editReason;
      // The removal is logged by hand, with the entry as it was read before. What remains
      // afterwards is just the two ids, which still tell whose entry it was.
      logChange(context, entries, { action: 'deleted', before: entry, after: { entryId, clientId }, reason });
      return { ok: true };
    },
  ),

  serve('GET /mf/clients/:clientId/photos', (context) => {
    const { clientId, photoUrl } = getInScope(context, clients, context.params.clientId);
    const allDocuments = documentsOf(context, clientId);
    // Identity documents are picked from the full list and so appear in both; an employment
    // contract appears only in the full one.
    const idDocuments = allDocuments.filter(({ documentType }) => documentType === 'national_id');
    return { profilePhoto: photoUrl, idDocuments, allDocuments };
  }),

  serve('POST /mf/clients/:clientId/photo', { ...managing, body: v.object({ file: uploadedFile }) }, (context) => {
    const { clientId } = getInScope(context, clients, context.params.clientId);
    // The file is kept first, because its address is what the client record then stores.
    const photoUrl = keepClientPhoto(context, clientId, context.body.file);
    changeRecord(context, clients, clientId, { photoUrl });
    return { photoUrl };
  }),

  serve('POST /mf/clients/:clientId/id-documents', { ...managing, body: identitySide }, (context) => {
    const { file, side, documentType } = context.body;
    // The same owner goes on the file and on its record. The document list searches by these two
    // fields, so a record without them would not show up with the client.
    const owner = { entityType: 'client', entityId: getInScope(context, clients, context.params.clientId).clientId };
    const { fileUrl, fileName, contentType, fileSize } = keepFile(context, owner, file);
    // The record describes the stored file and starts as pending. For the back of an identity card
    // the description reads `Identity document (back)` in English and `Kitambulisho (nyuma)` in
    // Swahili.
    const filed = createRecord(context, documents, {
      ...owner,
      documentType,
      fileUrl,
      fileName,
      mimeType: contentType,
      fileSizeBytes: fileSize,
      description:
        documentType === 'national_id'
          ? inBoth([`Identity document (${side})`, `Kitambulisho (${side === 'front' ? 'mbele' : 'nyuma'})`])
          : inBoth(['Employment contract', 'Mkataba wa ajira']),
      status: 'pending',
      uploadedByUserId: context.userId,
    });
    return reply(201, filed);
  }),
];
