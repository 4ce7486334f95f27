// Loads the app once the worker stands between this page and the network.

const scripts = JSON.parse(document.currentScript.dataset.scripts);
const TERMINAL_COLOUR = new RegExp(`${String.fromCharCode(27)}\\[\\d+m`, 'g');

async function underControl() {
  const { serviceWorker } = navigator;
  if (!serviceWorker) {
    const local = `localhost:${location.port}`;
    throw new Error(
      `A browser runs the app only from a secure address.\n\nOn this computer: http://${local}\n\nOn a phone: connect it by cable, run "adb reverse tcp:${location.port} tcp:${location.port}" on the computer, then open http://${local} on the phone.`,
    );
  }
  const keepsFiles = await navigator.storage?.getDirectory?.().then(Boolean, () => false);
  if (!keepsFiles) {
    throw new Error(
      'This window cannot keep the app’s files.\n\nOpen it in a normal window, not a private one, of Chrome, Edge, Firefox or Safari.',
    );
  }
  const registered = serviceWorker.register('/worker.js');
  // Looking for a newer worker may take a second; the one that is there serves meanwhile.
  if (serviceWorker.controller) return;
  await registered;
  const controlled = new Promise((resolve) => {
    serviceWorker.addEventListener('controllerchange', resolve, { once: true });
  });
  (await serviceWorker.ready).active.postMessage('claim');
  if (!serviceWorker.controller) await controlled;
}

/** A page that would stay empty says why; whatever the app draws takes the place of it. */
function tell(reason) {
  const root = document.getElementById('root');
  if (root.querySelector(':not(pre)')) return;
  const text = Object.assign(document.createElement('pre'), { textContent: reason });
  text.style = 'color: #fff; margin: 24px; white-space: pre-wrap; overflow: auto';
  root.replaceChildren(text);
}

// A module that fails while the app loads.
window.addEventListener('error', ({ error, message }) => tell(error?.stack ?? message));

/** The bundler says what is missing, such as a package, as JSON with the colours of a terminal. */
async function reasonOfFailure(src) {
  const answer = await fetch(src);
  if (answer.ok) return 'A part of the app did not arrive. Please reload the page.';
  const text = await answer.text();
  const { message } = answer.headers.get('content-type')?.includes('json') ? JSON.parse(text) : { message: text };
  return message.replaceAll(TERMINAL_COLOUR, '');
}

function load(src) {
  const script = Object.assign(document.createElement('script'), { src, async: false });
  script.onerror = () => reasonOfFailure(src).then(tell, (error) => tell(error.message));
  document.body.append(script);
}

underControl().then(
  () => scripts.forEach(load),
  (error) => tell(error.message),
);
