import { createApiClient, type ApiClient } from '../api-client.ts';
import { definedAreas } from '../area.ts';
import { openBackend, type Backend } from '../backend.ts';
import { loadModules } from '../load-modules.ts';
import { foundCompany, type CompanyChoices, type SignedIn } from '../signed-in.ts';

await loadModules('-area.ts');

let shared: { areaCount: number; backend: Promise<Backend> } | undefined;

/** One in-memory server for each worker, opened afresh when a test file has declared an area of its own. */
export function testBackend(): Promise<Backend> {
  const areaCount = definedAreas().length;
  if (shared?.areaCount !== areaCount) shared = { areaCount, backend: openBackend() };
  return shared.backend;
}

/** A fresh company with its owner signed in: `const { api } = await testCompany()`. */
export async function testCompany(choices?: CompanyChoices): Promise<SignedIn> {
  return foundCompany(await testBackend(), choices);
}

/** A caller without a token. */
export async function testVisitor(): Promise<ApiClient> {
  return createApiClient((await testBackend()).handle);
}
