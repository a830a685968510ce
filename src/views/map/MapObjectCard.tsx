import { Building2, CircleDot, Navigation, Pencil, Server } from 'lucide-react';
import { memo, useRef } from 'react';
import { Link } from 'react-router';
import type { MapObject } from '../../core/contracts/mapModel.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { GpsCoordinateButton } from './GpsCoordinateButton.tsx';
import { ManualCoordinatesForm } from './ManualCoordinatesForm.tsx';
import { nameMapObject } from './nameMapObject.ts';

interface Props {
  readonly projectId: string;
  readonly object: MapObject;
  readonly canMeasure: boolean;
  readonly canPlace: boolean;
  readonly isTyping: boolean;
  /** Opens the form for typing the object's coordinates. Without an id, closes it. */
  readonly onType: (id?: string) => void;
  readonly onTyped: () => void;
}

const iconByKind = { Pop: Building2, Muffe: CircleDot, Kvz: Server };

/**
 * An object with its address and coordinates. Links to the object's page and to a navigation app, and lets the user
 * set the coordinates.
 */
export const MapObjectCard = memo(function MapObjectCard(props: Props) {
  const { projectId, object, canMeasure, canPlace, isTyping, onType, onTyped } = props;
  const { t } = useTexts();
  const typing = useRef<HTMLButtonElement>(null);
  const { latitude, longitude, comments } = object;
  const name = nameMapObject(object);
  const address = cleanLabel(object.address, t('notSpecified'));
  const Icon = iconByKind[object.kind];
  const isPlaced = latitude !== null && longitude !== null;
  const [newest] = comments;

  function close() {
    onTyped();
    typing.current?.focus();
  }

  return (
    <article className="panel object-card map-object">
      <div className="heading">
        <Link to={objectPath(projectId, object.kind, object.id)}>
          <Icon size={20} aria-hidden />
          <h2>{name}</h2>
          <span className="read-out">{t('projectMap.openObject')}</span>
        </Link>
        <StatusBadge
          status={object.status}
          label={
            object.kind === 'Pop'
              ? t(object.installationComplete ? 'routeTrace.kvzDone' : 'routeTrace.kvzOpen')
              : undefined
          }
        />
      </div>
      <WorkDelivery projectId={projectId} objectId={object.id} />
      <div className="place">
        <p className="soft">
          <span>{address !== name && address}</span>
          <span>
            {isPlaced ? `${latitude.toFixed(6)}, ${longitude.toFixed(6)}` : t('projectMap.noCoordinates')}
          </span>
          {object.kind === 'Kvz' && typeof object.plannedCassettes === 'number' && (
            <span>
              {t('cassettesCount', {
                installed: object.installedCassettes ?? 0,
                planned: object.plannedCassettes,
              })}
            </span>
          )}
        </p>
        {isPlaced && (
          <a
            className="button navigate"
            aria-label={t('projectMap.navigate')}
            href={`geo:${latitude},${longitude}?q=${latitude},${longitude}(${encodeURIComponent(name)})`}
          >
            <Navigation size={20} aria-hidden />
            <span className="text">{t('projectMap.navigate')}</span>
          </a>
        )}
        {canMeasure && (
          <GpsCoordinateButton
            projectId={projectId}
            kind={object.coordKind}
            objectId={object.coordTargetId}
            label={name}
            version={object.version}
            isQuiet={isPlaced}
          />
        )}
        {canPlace && (
          <button
            ref={typing}
            type="button"
            className="icon"
            aria-expanded={isTyping}
            onClick={() => onType(isTyping ? undefined : object.id)}
          >
            <Pencil size={20} aria-hidden />
            <span className="text">{t('projectMap.manualCoords')}</span>
          </button>
        )}
      </div>
      {isTyping && <ManualCoordinatesForm projectId={projectId} item={object} onClose={close} />}
      {newest && (
        <p className="soft newest">
          {newest.authorName}: {newest.text}
        </p>
      )}
    </article>
  );
});
