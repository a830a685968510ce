/*
 * Edits one object's fields and hands them to `useEngineeringAction` as a drafted action.
 * `useEdits` holds the input, `draftObject` builds the action from it, and the resulting `work`
 * feeds both the error text and `EditorActions`. The object's kind decides whether the address and
 * type fields appear. Changes to number or address call `work.drop`, while changes to type or note
 * call `work.dropInvalid`.
 */
import { TextField } from '../../core/ui/TextField.tsx';
import { useFocusOnMount } from '../../core/ui/useFocusOnMount.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useEdits } from '../shared/useEdits.ts';
import { EditorActions } from './EditorActions.tsx';
import type { EditorProps } from './EditorProps.ts';
import { NoteField } from './NoteField.tsx';
import {
  type DescribedObject,
  draftObject,
  hasAddress,
  hasType,
  type ObjectFields,
  type ObjectKind,
  readObject,
} from './objectDraft.ts';
import { useEngineeringAction } from './useEngineeringAction.ts';

interface Props extends EditorProps {
  readonly kind: ObjectKind;
  readonly object: DescribedObject;
}

/**
 * Serves only as the source of the name type that `field` accepts. Passing `type` or `note` to
 * `field` is therefore a compile error, which keeps those two on the `editLate` path.
 */
const shapingFields = ['number', 'street', 'houseNumber', 'postalCode', 'city'] as const;
/**
 * The order here is the order on screen, because the form maps over this list.
 */
const addressFields = ['street', 'houseNumber', 'postalCode', 'city'] as const;

export function ObjectForm({ kind, object, ...props }: Props) {
  const { t } = useTexts();
  // The object's id is part of the key, so input for one object is kept apart from input for
  // another.
  const { fields, edit, forgetSent } = useEdits(`object:${object.id}`, readObject(object));
  const work = useEngineeringAction({ ...props, build: () => draftObject(kind, object, fields), forgetSent });
  const editLate = (change: Partial<ObjectFields>) => {
    edit(change);
    work.dropInvalid();
  };
  // The asterisk on number and street is only part of the label; nothing here stops the user from
  // leaving them empty.
  const field = (name: (typeof shapingFields)[number]) => (
    <TextField
      key={name}
      label={`${t(`projectImport.engineering.fields.${name}`)}${name === 'number' || name === 'street' ? ' *' : ''}`}
      maxLength={1000}
      value={fields[name]}
      onChange={({ target }) => {
        edit({ [name]: target.value });
        work.drop();
      }}
    />
  );
  return (
    <section className="import-object">
      <h4 ref={useFocusOnMount<HTMLHeadingElement>()} tabIndex={-1}>
        {object.label}
      </h4>
      {work.errorText && (
        <p role="alert" className="write-error">
          {work.errorText}
        </p>
      )}
      <div className="fields">
        {field('number')}
        {hasAddress(kind) && addressFields.map(field)}
        {hasType(kind) && (
          <TextField
            label={t('projectImport.engineering.fields.typeOptional')}
            maxLength={1000}
            value={fields.type}
            onChange={({ target }) => editLate({ type: target.value })}
          />
        )}
        <NoteField value={fields.note} onChange={(note) => editLate({ note })} />
      </div>
      <EditorActions work={work} onCheck={() => void work.check()} onCancel={props.onClose} />
    </section>
  );
}
