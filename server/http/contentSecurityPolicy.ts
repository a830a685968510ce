/** What the client may load and do; `apiOrigin` names the service where that has an origin of its own. */
export function contentSecurityPolicy(apiOrigin = ''): string {
  const andService = apiOrigin && ` ${apiOrigin}`;
  return [
    "default-src 'self'",
    // What decodes the images of scanned plans is WebAssembly.
    "script-src 'self' 'wasm-unsafe-eval'",
    ...(apiOrigin ? [`connect-src 'self'${andService}`] : []),
    `img-src 'self' blob:${andService}`,
    "object-src 'none'",
    "base-uri 'none'",
    "frame-ancestors 'none'",
    "form-action 'self'",
  ].join('; ');
}
