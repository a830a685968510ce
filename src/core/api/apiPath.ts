import { ApiError } from './ApiError.ts';

declare const isApiPath: unique symbol;

/** An address below "/api" in which every foreign value is encoded. Only the functions of this file make one. */
export type ApiPath = string & { readonly [isApiPath]: true };

type Value = string | number | boolean;
// A finished path would be encoded a second time; `joinPaths` takes those.
type ValuesOf<Values extends readonly Value[]> = {
  [Index in keyof Values]: Values[Index] extends ApiPath ? never : Values[Index];
};

/**
 * Builds an address: apiPath`/projects/${projectId}/work?page=${page}`.
 * An id that would aim the request elsewhere (empty, "." or "..") names nothing that exists: `ApiError` 404.
 */
export function apiPath<const Values extends readonly Value[]>(
  texts: TemplateStringsArray,
  ...values: ValuesOf<Values>
): ApiPath {
  const path = texts.reduce((built, text, index) => built + encode(values[index - 1] ?? '') + text);
  const segments = path.replace(/\?.*/s, '').replace(/^\//, '').split('/');
  if (segments.some((segment) => segment === '' || segment === '.' || segment === '..')) {
    throw new ApiError(404, 'NOT_FOUND');
  }
  return path as ApiPath;
}

/** The address of something below `base`: joinPaths(objectPath, apiPath`/history`). */
export function joinPaths(base: ApiPath, below: ApiPath): ApiPath {
  return (base + below) as ApiPath;
}

/** Adds query parameters and leaves out those without a value, so that a list can name all its filters. */
export function withQuery(path: ApiPath, parameters: Readonly<Record<string, Value | undefined>>): ApiPath {
  const query = Object.entries(parameters)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${encode(name)}=${encode(value ?? '')}`)
    .join('&');
  if (query === '') return path;
  return `${path}${path.includes('?') ? '&' : '?'}${query}` as ApiPath;
}

function encode(value: Value): string {
  // Half a surrogate pair, left by a cut text, has no encoding.
  return encodeURIComponent(String(value).toWellFormed());
}
