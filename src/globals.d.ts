/** The server's origin, set by the build; empty for the page's own. */
declare const __API_ORIGIN__: string;
