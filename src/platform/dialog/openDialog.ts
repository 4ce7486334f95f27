/** What the browser shows in place of a phone's own dialogs: plain elements above everything that the app draws. */
export interface DialogAction {
  readonly text: string;
  /** A second, quieter line. */
  readonly detail?: string;
  readonly testID: string;
  /** "row" and "quiet" take the whole width: something to choose, and something beside the point. */
  readonly look?: 'plain' | 'strong' | 'destructive' | 'row' | 'quiet';
  readonly onPress: () => void;
}

export interface DialogContent {
  readonly testID: string;
  readonly title: string;
  readonly text?: string;
  readonly actions: readonly DialogAction[];
  /** Along the lower edge, as a sheet, instead of in the middle. */
  readonly isSheet?: boolean;
  /** Back and a press beside the dialog; without it only the buttons close it. */
  readonly onDismiss?: () => void;
}

const STYLE = `
.vyk-dialog { color-scheme: light dark; box-sizing: border-box; width: min(320px, calc(100% - 48px)); max-height: 80%;
  padding: 24px 24px 16px; border: 0; border-radius: 20px; overflow: auto; overscroll-behavior: contain;
  font: 400 16px/1.45 Inter, system-ui, sans-serif; text-align: start;
  color: light-dark(#1c1b1f, #f1eff2); background: light-dark(#ffffff, #262529);
  box-shadow: 0 12px 40px rgb(0 0 0 / 30%); animation: vyk-dialog 160ms ease-out; }
.vyk-dialog.sheet { width: min(480px, 100%); max-width: none; margin-bottom: 0; border-radius: 20px 20px 0 0;
  padding-bottom: max(16px, env(safe-area-inset-bottom)); }
.vyk-dialog::backdrop { background: rgb(0 0 0 / 50%); }
.vyk-dialog h2 { margin: 0 0 8px; font-size: 19px; line-height: 1.3; font-weight: 600; }
.vyk-dialog p { margin: 0; white-space: pre-wrap; overflow-wrap: anywhere; color: light-dark(#55525a, #c2bec6); }
.vyk-dialog div { display: flex; flex-wrap: wrap; justify-content: flex-end; gap: 4px; margin-top: 20px; }
.vyk-dialog button { min-height: 44px; padding: 0 14px; border: 0; border-radius: 22px; background: none; cursor: pointer;
  font: inherit; font-weight: 600; color: inherit; }
.vyk-dialog button.strong { background: light-dark(#1c1b1f, #f1eff2); color: light-dark(#ffffff, #1c1b1f); }
.vyk-dialog button.destructive { color: light-dark(#b3261e, #ff8a80); }
.vyk-dialog button.row, .vyk-dialog button.quiet { flex: 1 0 100%; text-align: start; border-radius: 12px; }
.vyk-dialog button.row { padding: 8px 14px; background: light-dark(#f4f2f5, #323136); }
.vyk-dialog button.row + .quiet { margin-top: 12px; }
.vyk-dialog button.quiet { font-size: 14px; font-weight: 400; color: light-dark(#55525a, #c2bec6); }
.vyk-dialog button small { display: block; font-size: 14px; font-weight: 400; color: light-dark(#55525a, #c2bec6); }
.vyk-dialog button:hover { opacity: 0.8; }
.vyk-dialog button:focus-visible { outline: 2px solid currentColor; outline-offset: 2px; }
@keyframes vyk-dialog { from { opacity: 0; transform: translateY(8px); } }
@media (prefers-reduced-motion: reduce) { .vyk-dialog { animation: none; } }
`;

const open: HTMLDialogElement[] = [];

function addStyle() {
  if (document.getElementById('vyk-dialog-style')) return;
  const style = document.createElement('style');
  style.id = 'vyk-dialog-style';
  style.textContent = STYLE;
  document.head.append(style);
}

function textElement(tag: 'h2' | 'p', text: string, testID: string) {
  const element = document.createElement(tag);
  element.textContent = text;
  element.id = testID;
  element.dataset.testid = testID;
  return element;
}

/** Shows a dialog and returns the way to close it. A later one lies above an earlier one. */
export function openDialog({ testID, title, text, actions, isSheet, onDismiss }: DialogContent): () => void {
  addStyle();
  const dialog = document.createElement('dialog');
  dialog.className = isSheet ? 'vyk-dialog sheet' : 'vyk-dialog';
  dialog.dataset.testid = testID;
  dialog.setAttribute('role', isSheet ? 'dialog' : 'alertdialog');
  dialog.setAttribute('aria-label', title);
  dialog.setAttribute('closedby', 'none');

  const row = document.createElement('div');
  for (const action of actions) {
    const button = document.createElement('button');
    button.type = 'button';
    button.className = action.look ?? 'plain';
    button.textContent = action.text;
    if (action.detail) {
      const detail = document.createElement('small');
      detail.textContent = action.detail;
      button.append(detail);
    }
    button.dataset.testid = action.testID;
    button.addEventListener('click', () => {
      close();
      action.onPress();
    });
    row.append(button);
  }
  dialog.append(textElement('h2', title, `${testID}_Title`));
  if (text) dialog.append(textElement('p', text, `${testID}_Message`));
  dialog.append(row);

  const dismiss = () => {
    if (!onDismiss) return;
    close();
    onDismiss();
  };
  // While a dialog is open, Back is its own: neither the app nor a modal below may hear it.
  const onKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || open.at(-1) !== dialog) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (event.type === 'keyup') dismiss();
  };
  window.addEventListener('keydown', onKey, true);
  window.addEventListener('keyup', onKey, true);
  // The dialog's own box is padded, so only a press on the shade around it has the dialog as target outside its box.
  dialog.addEventListener('click', (event) => {
    const box = dialog.getBoundingClientRect();
    const isInside =
      event.clientX >= box.left &&
      event.clientX <= box.right &&
      event.clientY >= box.top &&
      event.clientY <= box.bottom;
    if (event.target === dialog && !isInside) dismiss();
  });

  function close() {
    window.removeEventListener('keydown', onKey, true);
    window.removeEventListener('keyup', onKey, true);
    const index = open.indexOf(dialog);
    if (index >= 0) open.splice(index, 1);
    dialog.close();
    dialog.remove();
  }

  document.body.append(dialog);
  open.push(dialog);
  dialog.showModal();
  return close;
}
