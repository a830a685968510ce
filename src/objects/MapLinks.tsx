import { Map as MapIcon, MapPin, Route } from 'lucide-react';
import type { ReactNode } from 'react';
import { buildMapLink, type MapPlace } from '../core/contracts/mapLink.ts';
import { formatReading } from '../core/display/decimals.ts';
import { useTexts } from '../translations/useTexts.ts';
import './objects.css';

interface Props {
  readonly place: MapPlace;
  /** More to press, in the same line. */
  readonly children?: ReactNode;
}

/** Where an object is, on the public map, and the way there. */
export function MapLinks({ place, children }: Props) {
  const { t, locale } = useTexts();
  // To the decimetre.
  const format = (degrees: number) => formatReading(Number(degrees.toFixed(6)), locale);
  const { address, latitude, longitude } = place;
  const outside = { target: '_blank', rel: 'noreferrer' };
  const hasCoordinates = typeof latitude === 'number' && typeof longitude === 'number';
  return (
    <>
      <a href={buildMapLink('search', place)} {...outside} className="map-link">
        <MapPin size={18} aria-hidden />
        {address}
      </a>
      <div className="actions map-links">
        <a href={buildMapLink('search', place)} {...outside} className="button">
          <MapIcon size={20} aria-hidden />
          {t('network.openMaps')}
        </a>
        <a href={buildMapLink('route', place)} {...outside} className="button primary">
          <Route size={20} aria-hidden />
          {t('route')}
        </a>
        {children}
      </div>
      {hasCoordinates && (
        <p className="soft">
          {t('place.latitude')}: {format(latitude)} · {t('place.longitude')}: {format(longitude)}
        </p>
      )}
    </>
  );
}
