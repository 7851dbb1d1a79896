/*
 * Works out which parts of the portal a visitor's own records open, and hands over the token for
 * entering one. The capabilities and enter routes both ask modesOf, so what is offered and what is
 * admitted pass the same test, run afresh at each request. Entering checks the mode first and then
 * calls handOverToken, which has a token for microfinance and employee and undefined for the rest.
 * The snapshot and clearing-link routes share fleetRecords, which narrows the fleet's records to
 * the visitor.
 */
import * as v from 'valibot';
import { MODE_KEYS, type ModeKey } from '#contract/customer-portal/session-requests.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { shortText } from '#contract/field-shapes.ts';
import { bookingRequestInput, searchInput } from '#contract/fleet/rental/rental-inputs.ts';
import { reachedAt } from '#server/accounting/parties/party-books.ts';
import { trackerLink } from '#server/fleet/clearing/tracker.ts';
import { recordsOf } from '#server/fleet/fleet-store.ts';
import { availability, deskOf, requestBooking } from '#server/fleet/rental/rental-desk.ts';
import { sentTo } from '#server/hr-payroll/portal/login-address.ts';
import { issueHandOverCode } from '#server/microfinance/portal/borrowers.ts';
import { defineArea } from '#server/platform/area.ts';
import { companyOf, members } from '#server/platform/company/members.ts';
import { issueToken } from '#server/platform/company/tokens.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { only } from '#server/platform/only.ts';
import { refuse } from '#server/platform/refuse.ts';
import { refuseAsMissing } from '#server/platform/store/collection.ts';
import { validate } from '#server/platform/validate.ts';
import { asClientProject, projectsOf } from './client-projects.ts';
import { invoicesOf } from './invoices-area.ts';
import { providersOf, SWITCH_TOKEN } from './sign-in-area.ts';
import { customerPortal, type Person, personAt } from './visitors.ts';

const { portalRoute } = customerPortal;

/**
 * Both paths go into paths and writePaths of the token below, so an addition here widens the two
 * lists at once.
 */
const SELF_SERVICE = ['/api/hr-payroll/me', '/api/auth/change-password'];

/** Whatever else the employee's login may do stays closed to a token that a code alone has earned. */
const EMPLOYEE_TOKEN = {
  lifetimeMs: 8 * HOUR_MS,
  paths: [...SELF_SERVICE, '/api/teamwork/tasks', '/api/tenants/settings'],
  writePaths: SELF_SERVICE,
};

/**
 * Jobs are picked by customer id in the store's filter. Bookings are listed and then filtered
 * here, because either of two grounds will do: the customer id is one of the person's, or the
 * phone or email reaches their contact.
 */
function fleetRecords(context: TenantContext, { customerIds, contact }: Person) {
  return {
    jobs: recordsOf('clearing_job').list(context, { clientId: { in: customerIds } }),
    bookings: recordsOf('rental_booking')
      .list(context)
      .filter(
        ({ customerId = '', phone, email }) => customerIds.includes(customerId) || reachedAt(contact, phone, email),
      ),
  };
}

/**
 * A mode is open when its entry in the table is truthy, so a count of zero closes it. With no
 * invoices, one job and two bookings, tarvolt gets 3 and is offered, while accounting gets 0 and
 * is not.
 */
function modesOf(context: TenantContext, person: Person): ModeKey[] {
  const invoices = invoicesOf(context, person);
  const { jobs, bookings } = fleetRecords(context, person);
  // The Record type makes the compiler demand a test here for each key that joins the contract.
  const hasRecords: Record<ModeKey, unknown> = {
    accounting: invoices.length,
    attorneys: person.client ?? person.matter,
    projects: projectsOf(context, person).length,
    microfinance: person.borrower,
    manufacturing: invoices.some(({ sourceModule }) => sourceModule?.startsWith('manufacturing')),
    tarvolt: jobs.length + bookings.length,
    employee: person.employee,
  };
  return MODE_KEYS.filter((mode) => hasRecords[mode]);
}

function handOverToken(
  context: TenantContext,
  { borrower, employee, contact }: Person,
  mode: ModeKey,
): string | undefined {
  if (mode === 'microfinance' && borrower) return issueHandOverCode(context, borrower.clientId);
  if (mode !== 'employee') return undefined;
  // The employee mode opens on the employee record alone, so a login may still be lacking here.
  // That ends in a 409 before a token is issued.
  const login =
    members.find(context, employee?.userId) ??
    refuse(409, 'portal_login_required', [
      'Ask HR to create your portal login first.',
      'Mwombe HR akuundie akaunti ya portal kwanza.',
    ]);
  return issueToken(context, login.userId, { ...EMPLOYEE_TOKEN, details: sentTo(contact) }).token;
}

/**
 * The booking request sets customerId after spreading the body, so the person's first customer id
 * replaces one that was sent in. It is undefined for a person without customer ids.
 */
export const portalModesArea = defineArea({
  modules: [],
  routes: [
    portalRoute('GET /portals/customer/capabilities', (context) => {
      const person = personAt(context);
      // Without a contact there is just the current company to list, and so no switch token, which
      // takes at least two.
      const providers = person.contact ? providersOf(context, person.contact) : [companyOf(context)];
      const switching = { kind: SWITCH_TOKEN, lifetimeMs: 8 * HOUR_MS };
      return {
        memberships: providers.map(({ tenantId, displayName }) => ({
          tenantId,
          businessName: displayName,
          current: tenantId === context.tenantId,
        })),
        switchToken: providers.length > 1 ? issueToken(context, context.subject.visitorId, switching).token : undefined,
        modes: modesOf(context, person).map((key) => ({ key })),
        preferredMode: (person.client ?? person.matter) && 'attorneys',
      };
    }),
    portalRoute(
      'POST /portals/customer/modes/enter',
      { body: v.object({ mode: v.picklist(MODE_KEYS) }) },
      (context) => {
        const { mode } = context.body;
        const person = personAt(context);
        // The picklist proves only that the mode exists. This check ties it to the person's
        // records, and must come before the token is made.
        if (!modesOf(context, person).includes(mode))
          refuse(403, 'mode_not_available', [
            'This part of the portal is not open to you.',
            'Sehemu hii ya portal haiko wazi kwako.',
          ]);
        return { mode, token: handOverToken(context, person, mode) };
      },
    ),
    portalRoute('GET /portals/customer/projects', (context) => ({
      projects: projectsOf(context, personAt(context)).map((project) => asClientProject(context, project)),
    })),
    portalRoute('GET /portals/customer/tarvolt/snapshot', (context) => {
      const { jobs, bookings } = fleetRecords(context, personAt(context));
      return {
        clearingJobs: jobs.map((job) => only(job, 'clearingJobId', 'jobNumber', 'portPoint', 'status')).toReversed(),
        bookings: bookings
          .map((booking) => only(booking, 'bookingNumber', 'pickupAt', 'returnAt', 'status'))
          .toReversed(),
      };
    }),
    portalRoute('GET /portals/customer/tarvolt/rental/availability', (context) =>
      availability(deskOf(context, context.tenantId), validate(searchInput, context.query)),
    ),
    portalRoute('POST /portals/customer/tarvolt/rental/booking-requests', { body: bookingRequestInput }, (context) =>
      requestBooking(deskOf(context, context.tenantId), {
        ...context.body,
        customerId: personAt(context).customerIds[0],
      }),
    ),
    portalRoute(
      'POST /portals/customer/tarvolt/clearing-link',
      { body: v.object({ clearingJobId: shortText }) },
      (context) => {
        // The search runs within the person's own jobs, so the id of another customer's job is
        // answered like one that does not exist.
        const { jobs } = fleetRecords(context, personAt(context));
        const job =
          jobs.find(({ clearingJobId }) => clearingJobId === context.body.clearingJobId) ??
          refuseAsMissing('clearing job');
        return trackerLink(context, job);
      },
    ),
  ],
});
