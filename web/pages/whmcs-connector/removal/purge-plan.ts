/*
 * Turns a client's services and domains into the parts of a removal: live services to terminate,
 * orders to delete with the labels they hold, and items that belong to no order. Nothing is sent
 * from here; the plan is plain data that purge-run.ts makes its tasks from, and planSummary words
 * it for the person who confirms.
 */
import type { ClientDetail } from '#contract/hosting/records.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { domainName, isLive, serviceIdOf, serviceName } from '../frame/rules.ts';

export function buildPurgePlan({ services = [], domains = [], users, invoices }: ClientDetail) {
  const items = [
    ...services.map((service) => ({ order: service.orderid ?? service.orderId, label: serviceName(service) })),
    ...domains.map((domain) => ({ order: domain.orderid ?? domain.orderId, label: domainName(domain) })),
  ];
  // A missing, zero or non-numeric order counts as 0, the group for items without an order. Orders
  // 12, "12" and undefined give group 12 with two labels, which goes to orders, and group 0 with
  // one, which becomes orphans.
  const groups = Array.from(
    Map.groupBy(items, ({ order }) => Number(order) || 0),
    ([number, held]) => ({ number, items: held.map(({ label }) => label) }),
  );
  return {
    services: services.filter((service) => isLive(service) && serviceIdOf(service)),
    orders: groups.filter(({ number }) => number).toSorted((one, other) => one.number - other.number),
    orphans: groups.find(({ number }) => !number)?.items ?? [],
    users,
    invoices,
  };
}

export type PurgePlan = ReturnType<typeof buildPurgePlan>;

export function planSummary(id: string, { services, orders, users = [] }: PurgePlan): string {
  // A zero length stays 0 and is filtered out, so with no counts left the string is empty and
  // picks the second wording.
  const counts = [
    services.length && lang(counted(services.length, 'live service'), `huduma hai ${services.length}`),
    orders.length && lang(counted(orders.length, 'order'), `oda ${orders.length}`),
    users.length && lang(counted(users.length, 'login'), `akaunti ${users.length}`),
  ]
    .filter(Boolean)
    .join(', ');
  return counts
    ? lang(
        `Client #${id} has ${counts}. Untick anything you want to keep.`,
        `Mteja #${id} ana ${counts}. Ondoa tiki kwa unachotaka kibaki.`,
      )
    : lang(
        `Client #${id} has no services or orders left — only the client record remains.`,
        `Mteja #${id} hana huduma wala oda — imebaki rekodi yake tu.`,
      );
}
