/**
 * Defines what the client may load and do. `apiOrigin` is the origin of the service if it differs from the
 * client's.
 */
export function contentSecurityPolicy(apiOrigin = ''): string {
  const andService = apiOrigin && ` ${apiOrigin}`;
  return [
    "default-src 'self'",
    // The decoder for images in scanned plans is WebAssembly.
    "script-src 'self' 'wasm-unsafe-eval'",
    ...(apiOrigin ? [`connect-src 'self'${andService}`] : []),
    `img-src 'self' blob:${andService}`,
    "object-src 'none'",
    "base-uri 'none'",
    "frame-ancestors 'none'",
    "form-action 'self'",
  ].join('; ');
}
