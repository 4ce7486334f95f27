// Loads the app once the worker stands between this page and the network, and no other tab runs the app's code: two of
// them would write over each other's records.

const scripts = JSON.parse(document.currentScript.dataset.scripts);
const TERMINAL_COLOUR = new RegExp(`${String.fromCharCode(27)}\\[\\d+m`, 'g');
const ASK_AGAIN_MS = 200; // the other tab may have begun to load a moment ago
const ANSWER_MS = 10_000;
const FAREWELL_MS = 8_000; // whatever hangs then is lost, so that the tab that asked gets its answer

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

const tabs = new BroadcastChannel('app');

/** Whether this page has the app to itself now. It keeps it until it is left. */
const lock = (options) =>
  new Promise((resolve, reject) => {
    const keep = (granted) => {
      resolve(granted !== null);
      return granted && new Promise((end) => addEventListener('pagehide', end));
    };
    navigator.locks.request('app', options, keep).catch(reject);
  });

const inSight = () =>
  new Promise((resolve) => {
    const look = () => document.visibilityState === 'visible' && resolve();
    document.addEventListener('visibilitychange', look);
    look();
  });

/** The newest tab that somebody looks at gets the app; the one that has it is asked to leave. */
async function takeApp() {
  if (!(await lock({ ifAvailable: true }))) {
    await inSight();
    const ask = setInterval(() => tabs.postMessage('leave'), ASK_AGAIN_MS);
    tabs.postMessage('leave');
    await lock({ signal: AbortSignal.timeout(ANSWER_MS) }).finally(() => clearInterval(ask));
  }
  tabs.addEventListener('message', leave, { once: true });
}

/** Waits for what the app still has to do, then loads this page anew without it. */
async function leave() {
  const work = [];
  // A page around the app may have something to do, too.
  for (const target of [window, frameElement]) target?.dispatchEvent(new CustomEvent('leave', { detail: work }));
  await Promise.race([Promise.allSettled(work), new Promise((resolve) => setTimeout(resolve, FAREWELL_MS))]);
  // The page's own entry in the history says so: the browser's Back still finds the app's entries around it.
  history.replaceState({ ...history.state, isElsewhere: true }, '');
  location.reload();
}

/** A page that would stay empty says why; whatever the app draws takes the place of it. */
function tell(reason) {
  const root = document.getElementById('root');
  if (root.querySelector(':not(pre)')) return;
  const text = Object.assign(document.createElement('pre'), { textContent: reason });
  text.style = 'color: #fff; margin: 24px; white-space: pre-wrap; overflow: auto';
  root.replaceChildren(text);
}

function tellElsewhere(reason) {
  const again = () => location.reload();
  const text = Object.assign(document.createElement('p'), { textContent: reason });
  const button = Object.assign(document.createElement('button'), { textContent: 'Use it here', onclick: again });
  button.style =
    'padding: 14px 20px; border: 0; border-radius: 3px; background: #ff352d; color: inherit; font: inherit';
  const notice = document.createElement('main');
  notice.style = 'margin: auto; padding: 24px; text-align: center; color: #fff; font: 16px system-ui';
  notice.append(text, button);
  document.getElementById('root').replaceChildren(notice);
  addEventListener('popstate', again);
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

async function start() {
  const { isElsewhere, ...state } = history.state ?? {};
  if (isElsewhere) {
    history.replaceState(state, ''); // loaded once more, the page has the app again
    return tellElsewhere('The app is open in another tab.');
  }
  await underControl();
  await takeApp().then(
    () => scripts.forEach(load),
    () => tellElsewhere('The app is open in another tab, which does not answer. Please close that one.'),
  );
}

start().catch((error) => tell(error.message));
