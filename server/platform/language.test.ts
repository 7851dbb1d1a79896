import { expect, test } from 'vitest';
import { testVisitor } from './testing/test-company.ts';

test.each([
  [undefined, 'GET /api/nowhere is not known here.'],
  ['fr, en;q=0.8, sw;q=0.5', 'GET /api/nowhere is not known here.'],
  ['sw-TZ, en;q=0.5', 'GET /api/nowhere haijulikani hapa.'],
])('a caller who reads %s is refused with "%s"', async (languages, message) => {
  const visitor = (await testVisitor()).withHeaders(languages ? { 'accept-language': languages } : {});
  expect(await (await visitor.send('GET', '/api/nowhere')).json()).toMatchObject({ error: 'unknown_path', message });
});
