/** The server's origin, set by the build; empty if it is the page's own. */
declare const __API_ORIGIN__: string;
/** The origin of the public map service to which addresses link, set by the build. */
declare const __MAP_ORIGIN__: string;
