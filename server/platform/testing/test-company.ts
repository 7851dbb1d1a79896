import { createApiClient, type ApiClient } from '../api-client.ts';
import { openBackend, type Backend } from '../backend.ts';
import { loadModules } from '../load-modules.ts';
import { foundCompany, type CompanyChoices, type SignedIn } from '../signed-in.ts';

// Loaded with the test file, so that the time it takes is not counted against the first test.
await loadModules('-area.ts');

let opened: Promise<Backend> | undefined;

/** One in-memory server for each worker. */
export function testBackend(): Promise<Backend> {
  opened ??= openBackend();
  return opened;
}

/** A fresh company with its owner signed in: `const { api } = await testCompany()`. */
export async function testCompany(choices?: CompanyChoices): Promise<SignedIn> {
  return foundCompany(await testBackend(), choices);
}

/** A caller without a token. */
export async function testVisitor(): Promise<ApiClient> {
  return createApiClient((await testBackend()).handle);
}
