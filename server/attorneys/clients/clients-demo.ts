/*
 * Fills a demo firm with service types, clients and other parties. The rows are plain request
 * bodies, posted through the API one at a time, so they pass the same checks and defaults as rows
 * typed in by a member. They vary on purpose-relevant points such as kind, verification status and
 * missing contact details, which gives the screens both full and sparse records to show.
 */
import type { ClientBody, PartyBody } from '#contract/attorneys/client-requests.ts';
import type { ServiceType } from '#contract/attorneys/firm.ts';
import { defineDemo } from '#server/platform/demo.ts';

/**
 * The category is what a report's activity counts are grouped by. The last service has no
 * milestone template, so that case is covered too.
 */
const SERVICES: Omit<ServiceType, 'serviceTypeId'>[] = [
  {
    name: 'Civil litigation',
    category: 'litigation',
    milestoneTemplate: ['Take instructions', 'Demand letter', 'File pleadings', 'Mediation', 'Hearing', 'Judgement'],
  },
  {
    name: 'Land transfer',
    category: 'conveyancing',
    milestoneTemplate: ['Official search', 'Sale agreement', 'Tax clearance', 'Register the transfer'],
  },
  {
    name: 'Company registration',
    category: 'corporate',
    milestoneTemplate: ['Name clearance', 'Memorandum and articles', 'File with BRELA', 'TIN and licence'],
  },
  { name: 'Annual compliance', category: 'compliance', milestoneTemplate: ['Collect the accounts', 'File the return'] },
  { name: 'Legal opinion', category: 'advisory' },
];

/**
 * Client bodies have no field for a tax number, so it stands in the notes, while parties below
 * have a tin of their own. The last client gives no kycStatus and is saved as 'unknown'. The
 * e-mail domains end in .test, which is reserved for testing, so no real mailbox is behind them.
 */
const CLIENTS: ClientBody[] = [
  {
    displayName: 'Tanganyika Freight Ltd',
    clientKind: 'org',
    contactPersonName: 'Rose Mwakalinga',
    phone: '+255754208113',
    email: 'rose@tanganyikafreight.test',
    kycStatus: 'verified',
    portalEnabled: true,
    notes: 'TIN: 118-442-907\nAddress: Plot 14, Kurasini, Dar es Salaam',
  },
  {
    displayName: 'Asha Mrisho',
    clientKind: 'person',
    phone: '+255713550642',
    email: 'asha.mrisho@mail.test',
    kycStatus: 'verified',
    portalEnabled: true,
    notes: 'Address: Mbezi Beach, Dar es Salaam\nPrefers calls after five.',
  },
  {
    displayName: 'Upendo Microfinance Ltd',
    clientKind: 'org',
    contactPersonName: 'Elia Sanga',
    phone: '+255767341908',
    email: 'legal@upendomf.test',
    kycStatus: 'verified',
    notes: 'TIN: 131-706-254\nAddress: Samora Avenue, Dar es Salaam',
  },
  { displayName: 'Daudi Mwakasege', clientKind: 'person', phone: '+255784912376', kycStatus: 'pending' },
  {
    displayName: 'Serengeti Agro Processors Ltd',
    clientKind: 'org',
    contactPersonName: 'Grace Nyerembe',
    phone: '+255755630284',
    email: 'grace@serengetiagro.test',
    kycStatus: 'pending',
    notes: 'TIN: 142-385-610',
  },
  { displayName: 'Fatuma Kassim', clientKind: 'person', phone: '+255658774015' },
];

/**
 * Only the name and kind are required of a party, and the registrar shows such a bare entry.
 */
const PARTIES: PartyBody[] = [
  { name: 'Bahari Ltd', kind: 'org', phone: '+255222863410', tin: '104-559-831' },
  { name: 'Omari Chande', kind: 'person', phone: '+255715408827' },
  { name: 'Pwani Builders Ltd', kind: 'org', tin: '127-093-446' },
  { name: 'Registrar of Titles', kind: 'org' },
  { name: 'Mariam Lukindo', kind: 'person', phone: '+255762119053', notes: 'Kept the delivery book at the port.' },
];

export const clientsDemo = defineDemo({
  name: 'attorneys-clients',
  async fill({ api }) {
    // Each post is awaited before the next, so the rows are created in the order in which they are
    // listed.
    for (const service of SERVICES) await api.post('/api/attorneys/service-types', service);
    for (const client of CLIENTS) await api.post('/api/attorneys/clients', client);
    for (const party of PARTIES) await api.post('/api/attorneys/parties', party);
  },
});
