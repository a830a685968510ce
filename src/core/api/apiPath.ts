import { ApiError } from './ApiError.ts';

declare const isApiPath: unique symbol;

/** A path below "/api" in which all inserted values are encoded. Only the functions of this file can create one. */
export type ApiPath = string & { readonly [isApiPath]: true };

type Value = string | number | boolean;
// Excludes finished paths, which would be encoded a second time. Combine those with `joinPaths`.
type ValuesOf<Values extends readonly Value[]> = {
  [Index in keyof Values]: Values[Index] extends ApiPath ? never : Values[Index];
};

/**
 * Builds a path: apiPath`/projects/${projectId}/work?page=${page}`. Throws an `ApiError` 404 if a segment is empty,
 * "." or "..", since the request would reach another resource.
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

/** Appends a path to `base`: joinPaths(objectPath, apiPath`/history`). */
export function joinPaths(base: ApiPath, below: ApiPath): ApiPath {
  return (base + below) as ApiPath;
}

/** Adds query parameters. Skips undefined ones, so that a list can pass all its filters. */
export function withQuery(path: ApiPath, parameters: Readonly<Record<string, Value | undefined>>): ApiPath {
  const query = Object.entries(parameters)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${encode(name)}=${encode(value ?? '')}`)
    .join('&');
  if (query === '') return path;
  return `${path}${path.includes('?') ? '&' : '?'}${query}` as ApiPath;
}

function encode(value: Value): string {
  // Replaces half a surrogate pair, left over from a truncated text, since it can't be encoded.
  return encodeURIComponent(String(value).toWellFormed());
}
