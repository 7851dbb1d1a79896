/*
 * Builds the confirmation for deleting a package, with a warning that lists the clients whose
 * packageId points to it.
 */
import type { AgencyClient, AgencyPackage } from '#contract/agency/agency.ts';
import { lang } from '#core/language.ts';
import type { Resource } from '#core/requests/resource.ts';

/** Asked before a package is deleted. It names the clients that are billed by it. */
export async function packageDeletion({ packageId, name }: AgencyPackage, clients: Resource<AgencyClient[]>) {
  // If the clients cannot be loaded, the question is asked without names.
  const listed = await clients.load();
  const billed = listed.ok ? listed.data.filter((client) => client.packageId === packageId) : [];
  const names = billed.map((client) => client.displayName || client.name).join(', ');
  const title = name || packageId;
  const question = lang(`Delete package “${title}”?`, `Futa kifurushi “${title}”?`);
  const rest =
    names &&
    lang(`These clients are left without a package: ${names}.`, `Wateja hawa watabaki bila kifurushi: ${names}.`);
  // With no names `rest` is empty, and trim removes the space left behind.
  return { message: `${question} ${rest}`.trim(), danger: true };
}
