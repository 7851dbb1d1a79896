import { testVisitor } from './test-company.ts';

/** Presses a button of a sandbox page, as a browser without a session would, and answers where it leads. */
export async function decideInSandbox(address: string, decision: string): Promise<string | null> {
  const response = await (await testVisitor()).send('POST', address, { decision });
  return response.headers.get('location');
}
