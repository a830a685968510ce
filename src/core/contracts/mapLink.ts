export interface MapPlace {
  readonly address: string;
  latitude?: number | null;
  longitude?: number | null;
}

/** A link that shows a place on a public map, or the route to it. */
export function buildMapLink(mode: 'route' | 'search', { address, latitude, longitude }: MapPlace): string {
  const hasCoordinates = typeof latitude === 'number' && typeof longitude === 'number';
  const place = hasCoordinates ? `${latitude},${longitude}` : address;
  const isRoute = mode === 'route';
  const query = new URLSearchParams({ api: '1', [isRoute ? 'destination' : 'query']: place });
  return `${__MAP_ORIGIN__}/maps/${isRoute ? 'dir' : 'search'}/?${query}`;
}
