import './cable.css';
import type { EngineeringCable } from '../../../core/contracts/engineeringWorkspace.ts';
import { formatMetres } from '../../../core/display/formatMetres.ts';
import { tubeWord } from '../../../core/display/nameTube.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { type CableForm, routeTypeOf } from './cableForm.ts';

interface Props {
  readonly cable: EngineeringCable;
  readonly form: CableForm;
}

/** Shows the cable's main facts in one line. */
export function CableFacts({ cable, form }: Props) {
  const { t } = useTexts();
  const { designLengthMeters: length, microductRaw: duct } = cable;
  const routeType = routeTypeOf(form);
  const word = tubeWord({ kvzId: form.toType === 'KVz' && form.fromType !== 'PoP' ? 'any' : null });
  const more = [
    cable.cableType,
    duct && (cable.isConduitOnly ? `Schutzrohr ${duct}` : duct),
    length && formatMetres(length),
  ];
  return (
    <p className="soft">
      <b>{cable.rezizCount}F</b> ({cable.tubeCount} {word}) ·{' '}
      {t('projectImport.engineering.editors.connectionTypeLabel')}:{' '}
      <b>{routeType === 'LOOP' ? t('projectImport.engineering.editors.connectionTypeLoop') : routeType}</b>
      {more.filter(Boolean).map((fact) => ` · ${fact}`)}
    </p>
  );
}

/** Shows what is wrong with the cable, and its previous route. */
export function CableNotes({ cable }: { readonly cable: EngineeringCable }) {
  const { t } = useTexts();
  const { previousRouteLabel, engineeringWarnings: warnings, hasMissingFrom, hasMissingTo } = cable;
  return (
    <>
      {(hasMissingFrom || hasMissingTo) && (
        <p role="status" className="work-warning">
          {t(
            hasMissingFrom
              ? 'projectImport.engineering.editors.cableMissingStart'
              : 'projectImport.engineering.editors.cableMissingEnd',
          )}
        </p>
      )}
      {warnings.length > 0 && (
        <div role="status" className="work-warning">
          <b>{t('projectImport.engineering.editors.engineeringWarningsTitle')}:</b>
          <ul>
            {warnings.map((warning, at) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two warnings can have the same text
              <li key={at}>{warning}</li>
            ))}
          </ul>
        </div>
      )}
      {previousRouteLabel && (
        <p className="soft">
          {t('projectImport.engineering.editors.previousRoute')}: <b>{previousRouteLabel}</b>
        </p>
      )}
    </>
  );
}
