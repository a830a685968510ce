import { describe, expect, it } from 'vitest';
import { apiPath, joinPaths, withQuery } from './apiPath.ts';

const id = '3f1c9a52-0000-4000-8000-1234567890ab';

describe('apiPath', () => {
  it('encodes each value, so that it stays within its segment or parameter', () => {
    expect(apiPath`/projects/${id}/kvz?page=${2}`).toBe(`/projects/${id}/kvz?page=2`);
    expect(apiPath`/projects/${'../users?role=ADMIN#x'}/kvz`).toBe(
      '/projects/..%2Fusers%3Frole%3DADMIN%23x/kvz',
    );
    expect(apiPath`/search?text=${'a&b=c d/..'}`).toBe('/search?text=a%26b%3Dc%20d%2F..');
    expect(apiPath`/search?text=${'\ud83d'}`).toBe('/search?text=%EF%BF%BD');
  });

  it.each(['', '.', '..'])('refuses %j as a path segment, but accepts it as a query value', (value) => {
    const refusal = expect.objectContaining({ status: 404, code: 'NOT_FOUND' });
    expect(() => apiPath`/projects/${value}/kvz`).toThrow(refusal);
    expect(() => apiPath`/projects/${value}?page=1`).toThrow(refusal);
    expect(apiPath`/projects?search=${value}`).toBe(`/projects?search=${value}`);
  });

  it('refuses a segment of two dots that is composed of text and value', () => {
    expect(() => apiPath`/files/.${'.'}/x`).toThrow('NOT_FOUND');
  });
});

it('joins finished paths without encoding them twice', () => {
  const kvz = apiPath`/projects/${id}/kvz/${'a b'}`;
  expect(joinPaths(kvz, apiPath`/history`)).toBe(`/projects/${id}/kvz/a%20b/history`);
  // @ts-expect-error Finished paths aren't accepted as values.
  apiPath`/x/${kvz}`;
});

it('adds only those query parameters that have a value', () => {
  const work = apiPath`/work`;
  expect(withQuery(work, { page: 1, search: 'ä&b', status: undefined, remaining: false })).toBe(
    '/work?page=1&search=%C3%A4%26b&remaining=false',
  );
  expect(withQuery(apiPath`/work?summary=true`, { page: 3 })).toBe('/work?summary=true&page=3');
  expect(withQuery(work, { search: undefined })).toBe('/work');
});
