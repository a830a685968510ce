import { MapPin } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';
import { buildMapLink, type MapPlace } from '../contracts/mapLink.ts';
import { formatReading } from '../display/decimals.ts';
import './addressLink.css';

/** The address and position in the header of an object. Both together link to the public map. */
export function AddressLink(place: MapPlace) {
  return (
    <a href={buildMapLink('search', place)} target="_blank" rel="noreferrer" className="map-link">
      <MapPin size={18} aria-hidden />
      <span>
        {place.address} <Position {...place} />
      </span>
    </a>
  );
}

function Position({ latitude, longitude }: Pick<MapPlace, 'latitude' | 'longitude'>) {
  const { t, locale } = useTexts();
  if (typeof latitude !== 'number' || typeof longitude !== 'number') return null;
  // Rounded to about a decimetre.
  const format = (degrees: number) => formatReading(Number(degrees.toFixed(6)), locale);
  return (
    <small>
      {t('place.latitude')}: {format(latitude)} · {t('place.longitude')}: {format(longitude)}
    </small>
  );
}
