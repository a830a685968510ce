import { Map as MapIcon, MapPin, Route } from 'lucide-react';
import { buildMapLink, type MapPlace } from '../core/contracts/mapLink.ts';
import { useTexts } from '../translations/useTexts.ts';

/** Where an object is, on the public map, and the way there. */
export function MapLinks({ place }: { readonly place: MapPlace }) {
  const { t } = useTexts();
  const { address, latitude, longitude } = place;
  const outside = { target: '_blank', rel: 'noreferrer' };
  const hasCoordinates = typeof latitude === 'number' && typeof longitude === 'number';
  return (
    <>
      <a href={buildMapLink('search', place)} {...outside} className="map-link">
        <MapPin size={18} aria-hidden />
        {address}
      </a>
      <div className="actions">
        <a href={buildMapLink('search', place)} {...outside} className="button">
          <MapIcon size={20} aria-hidden />
          {t('network.openMaps')}
        </a>
        <a href={buildMapLink('route', place)} {...outside} className="button primary">
          <Route size={20} aria-hidden />
          {t('route')}
        </a>
      </div>
      {hasCoordinates && (
        <p className="soft">
          {t('latitude')}: {latitude} · {t('longitude')}: {longitude}
        </p>
      )}
    </>
  );
}
