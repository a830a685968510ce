/*
 * Lets the user enter the EVS number, cassette and position for each tube of a cable, and offers
 * buttons to normalize local fibers or ask for a suggestion. The typed places and the stored rows
 * arrive side by side: the fields show the places, while the rows add the route, the conflict and
 * the position that applies if nothing is saved. Edits go up to the parent by tube number, and the
 * new places come back as props.
 */
import type { EngineeringEvsUnit, EvsDistributionRow } from '../../../core/contracts/engineeringWorkspace.ts';
import { CassetteNumber } from '../../../core/contracts/importModel.ts';
import { DecimalField } from '../../../core/ui/DecimalField.tsx';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { type EvsPlace, evsNumberLimits, hasLocalFibers, listEvsNumbers, readPlace } from './evsForm.ts';

interface Props {
  /**
   * Matched with the places by index, so both lists must have the same order. Otherwise a tube
   * would show another tube's route and conflict.
   */
  readonly rows: readonly EvsDistributionRow[];
  /** The input for each row. */
  readonly places: readonly EvsPlace[];
  readonly evsUnits: readonly EngineeringEvsUnit[];
  /** The service's note on its suggestion. */
  readonly note: string;
  /**
   * Applies to the buttons above the list; the fields of the tubes stay editable.
   */
  readonly isDisabled: boolean;
  /** Whether nothing else has to be done first. The main button is then highlighted. */
  readonly isNext: boolean;
  /**
   * The change holds only the edited field, and the parent has to merge it into the place with
   * this tube number.
   */
  readonly onEdit: (hkBd: number, change: Partial<EvsPlace>) => void;
  readonly onNormalize: () => void;
  readonly onSuggest: () => void;
}

/** Fields for the position at which each tube of the cable is spliced. */
export function TubePlaces(props: Props) {
  const { rows, places, evsUnits, note, isDisabled, isNext, onEdit, onNormalize, onSuggest } = props;
  const { t } = useTexts();
  // Worked out once for all tubes from the existing units and the current input, so a number typed
  // for one tube is at once suggested for the others.
  const suggestions = listEvsNumbers(evsUnits, places);
  return (
    <section className="import-tube-places">
      <div className="heading">
        <h4>
          {t('projectImport.engineering.editors.evsDistributionTitle')} ({rows.length} HK-Bd)
        </h4>
        <div className="actions">
          {hasLocalFibers(rows) && (
            <RunButton className={isNext ? 'primary' : undefined} disabled={isDisabled} onClick={onNormalize}>
              {t('projectImport.engineering.actions.normalizeLocalFibers')}
            </RunButton>
          )}
          <RunButton disabled={isDisabled} onClick={onSuggest}>
            {t('projectImport.engineering.actions.suggestEvsDraft')}
          </RunButton>
        </div>
      </div>
      {note && (
        <p role="status" className="work-warning">
          {note}
        </p>
      )}
      <ol>
        {places.map((place, at) => (
          <TubePlace
            key={place.hkBd}
            place={place}
            suggestions={suggestions}
            row={rows[at]}
            onEdit={(change) => onEdit(place.hkBd, change)}
          />
        ))}
      </ol>
    </section>
  );
}

interface PlaceProps {
  readonly place: EvsPlace;
  /**
   * Undefined if there is no row at the place's index. The fields still work then, but the route,
   * conflict and explanation are left out.
   */
  readonly row: EvsDistributionRow | undefined;
  readonly suggestions: readonly number[];
  readonly onEdit: (change: Partial<EvsPlace>) => void;
}

/**
 * The fiber ranges count through the whole unit, 24 to a cassette. The keys reach the options as
 * strings, hence the conversion back to a number when one is chosen.
 */
const cassettes = { 1: '1 (1–24F)', 2: '2 (25–48F)', 3: '3 (49–72F)' } as const;

function TubePlace({ place, row, suggestions, onEdit }: PlaceProps) {
  const { t } = useTexts();
  const name = `HK-Bd ${place.hkBd}`;
  // Cassette and position are required only with an EVS number, since a tube without one isn't
  // sent. The "—" options exist only while a value is null, so a choice can be changed but not
  // taken back.
  const isPlaced = place.evsNumber.trim() !== '';
  return (
    <li>
      <fieldset>
        <legend>
          <b>{name}</b> <small>12F{row?.downstreamRoute && ` · ${row.downstreamRoute}`}</small>
        </legend>
        <div>
          <DecimalField
            label="EVS"
            limits={evsNumberLimits}
            suggestions={suggestions}
            value={place.evsNumber}
            onChange={(evsNumber) => onEdit({ evsNumber })}
          />
          <label>
            {t('projectImport.engineering.fields.cassette')}
            <select
              required={isPlaced}
              aria-invalid={isPlaced && place.cassetteNumber === null}
              value={place.cassetteNumber ?? ''}
              onChange={({ target }) =>
                onEdit({ cassetteNumber: CassetteNumber.parse(Number(target.value)) })
              }
            >
              {place.cassetteNumber === null && <option value="">—</option>}
              {Object.entries(cassettes).map(([number, label]) => (
                <option key={number} value={number}>
                  {label}
                </option>
              ))}
            </select>
          </label>
          <label>
            {t('projectImport.engineering.fields.position')}
            <select
              required={isPlaced}
              aria-invalid={isPlaced && place.positionCode === null}
              value={place.positionCode ?? ''}
              onChange={({ target }) => onEdit({ positionCode: target.value === 'B' ? 'B' : 'A' })}
            >
              {place.positionCode === null && <option value="">—</option>}
              <option value="A">A (1–12)</option>
              <option value="B">B (13–24)</option>
            </select>
          </label>
        </div>
        {row?.conflictReason && <p className="import-tube-conflict">{row.conflictReason}</p>}
        {row && <Unchanged place={place} row={row} name={name} />}
      </fieldset>
    </li>
  );
}

interface UnchangedProps {
  readonly place: EvsPlace;
  readonly row: EvsDistributionRow;
  readonly name: string;
}

/**
 * Explains that a tube without an EVS number stays where it is: it isn't saved, whatever else the user has changed.
 */
function Unchanged({ place, row, name: tube }: UnchangedProps) {
  const { t } = useTexts();
  // Converting the row the way the form was first filled makes the two comparable, with the same
  // defaults and with numbers as text.
  const stored = readPlace(row);
  // Comparing JSON depends on the order of the keys, so an edit must keep the key order that
  // readPlace produces.
  const isChanged = JSON.stringify(place) !== JSON.stringify(stored);
  // Shown only if the EVS number is blank and something differs. Clearing a stored 4 gives the
  // text that the tube stays placed, while changing just the cassette of an unplaced tube gives
  // the one that it stays unplaced.
  if (place.evsNumber.trim() !== '' || !isChanged) return null;
  const { evsNumber: evs, cassetteNumber: cassette, positionCode: position } = stored;
  // The text names the stored position and not the chosen one, because the stored one remains in
  // force.
  return (
    <p className="import-tube-unchanged">
      {evs === ''
        ? t('projectImport.engineering.editors.evsStaysUnplaced', { tube })
        : t('projectImport.engineering.editors.evsStaysPlaced', { tube, evs, cassette, position })}
    </p>
  );
}
