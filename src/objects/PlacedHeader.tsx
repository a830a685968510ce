import { Map as MapIcon, Route } from 'lucide-react';
import type { ComponentProps } from 'react';
import { buildMapLink, type MapPlace } from '../core/contracts/mapLink.ts';
import { cleanLabel } from '../core/display/cleanLabel.ts';
import { AddressLink } from '../core/ui/AddressLink.tsx';
import { ObjectHeader } from '../core/ui/ObjectHeader.tsx';
import { QueryState, type ShownQuery } from '../core/ui/QueryState.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { GpsCoordinateButton } from '../views/map/GpsCoordinateButton.tsx';
import './objects.css';
import { RefreshButton } from './RefreshButton.tsx';

interface Props extends Omit<ComponentProps<typeof ObjectHeader>, 'subtitle' | 'actions'> {
  readonly place: Omit<MapPlace, 'address'> & { readonly address: string | null };
  /** The object whose position can be recorded here. Absent for a closure, since its manhole has the position. */
  readonly measured?: ComponentProps<typeof GpsCoordinateButton>;
  /** The query that reads the object. */
  readonly query: ShownQuery;
  /** What the refresh button refetches; `query` by default. */
  readonly refresh?: ComponentProps<typeof RefreshButton>['query'];
}

const outside = { target: '_blank', rel: 'noreferrer' };

/** The header of an object's page. Address, route and position are in the same place for every kind of object. */
export function PlacedHeader({ place, measured, query, refresh = query, children, ...head }: Props) {
  const { t } = useTexts();
  const address = cleanLabel(place.address, '');
  const target = address !== '' && { ...place, address };
  return (
    <ObjectHeader
      {...head}
      subtitle={target && <AddressLink {...target} />}
      actions={
        <>
          {target && (
            <>
              <a
                href={buildMapLink('search', target)}
                {...outside}
                title={t('network.openMaps')}
                className="button map-search"
              >
                <MapIcon size={20} aria-hidden />
                <span className="text">{t('network.openMaps')}</span>
              </a>
              <a href={buildMapLink('route', target)} {...outside} className="button">
                <Route size={20} aria-hidden />
                {t('route')}
              </a>
            </>
          )}
          {measured && <GpsCoordinateButton {...measured} isQuiet />}
          <RefreshButton query={refresh} />
        </>
      }
    >
      {children}
      <QueryState query={query} />
    </ObjectHeader>
  );
}
