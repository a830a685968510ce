/** The server's origin, set by the build; empty for the page's own. */
declare const __API_ORIGIN__: string;
/** The public map service that addresses link to, set by the build. */
declare const __MAP_ORIGIN__: string;
