import { createRequest, type Result } from '../requests/request.ts';

const request = createRequest();

/** A private file, fetched with the session, and always from our own server. Like every request, it never rejects. */
export function fetchFile(address: string, headers?: Record<string, string>): Promise<Result<Blob>> {
  return request<Blob>('GET', address.replace(/^\/api(?=\/)/, ''), { as: 'file', headers });
}
