import { expect } from 'vitest';
import { createApiClient, type ApiClient } from '../api-client.ts';
import { loadServer, openBackend, type Backend } from '../backend.ts';
import { foundCompany, type CompanyChoices, type SignedIn } from '../signed-in.ts';

// With the test file, so that the half minute it can take on a busy machine is not counted against the first test.
await loadServer();

let opened: { testFile: string | undefined; backend: Promise<Backend> } | undefined;

/** One in-memory server for each test file. Files share loaded modules, but never a store or an outbox. */
export function testBackend(): Promise<Backend> {
  const testFile = expect.getState().testPath;
  if (!opened || opened.testFile !== testFile) opened = { testFile, backend: openBackend() };
  return opened.backend;
}

/** A fresh company with its owner signed in: `const { api } = await testCompany()`. */
export async function testCompany(choices?: CompanyChoices): Promise<SignedIn> {
  return foundCompany(await testBackend(), choices);
}

/** A caller without a token. */
export async function testVisitor(): Promise<ApiClient> {
  return createApiClient((await testBackend()).handle);
}
