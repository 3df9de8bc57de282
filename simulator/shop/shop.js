// A small shop that talks to the messenger around it as Telegram documents it for mini apps.

const goods = [
  ["bread", "Slow bread", "Eleven hours in the making", 4.8],
  ["cake", "Cake of the day", "Ask nobody what is in it", 3.5],
  ["coffee", "Coffee", "To drink at the window", 2.9],
];
/**
 * How many of each are chosen, at the same places as in `goods`. The order has no other state, and
 * all sums are worked out from here.
 */
const counts = goods.map(() => 0);
const byId = (id) => document.getElementById(id);
const euros = (amount) => `€${amount.toFixed(2)}`;

/**
 * An event without data goes out with its type alone, since JSON leaves out what is undefined.
 */
const tell = (eventType, eventData) =>
  window.parent.postMessage(JSON.stringify({ eventType, eventData }), "*");

/**
 * The messenger passes its launch parameters behind the # of the address, written like a query.
 */
const launch = new URLSearchParams(location.hash.slice(1));

function paint(colors) {
  const names = {
    bg: "bg_color",
    section: "section_bg_color",
    text: "text_color",
    hint: "hint_color",
    accent: "accent_text_color",
    button: "button_color",
    "button-text": "button_text_color",
    line: "section_separator_color",
  };
  // `bg_color` from the theme becomes the CSS variable `--bg`. A colour that the theme lacks stays
  // as it was.
  for (const [name, key] of Object.entries(names))
    if (colors[key]) document.documentElement.style.setProperty(`--${name}`, colors[key]);
}

const chosen = () => counts.reduce((sum, count) => sum + count, 0);
/**
 * Two breads and a coffee make 2 × 4.8 + 2.9 = 12.5, shown as €12.50.
 */
const total = () => counts.reduce((sum, count, place) => sum + count * goods[place][3], 0);
const isAtCounter = () => !byId("counter").hidden;

/**
 * The messenger draws these buttons outside the page, so it has to be told again after each change
 * of counts or place. With nothing chosen, the main button is hidden and closing asks no question.
 */
function showButtons() {
  const text = isAtCounter() ? `Order for ${euros(total())}` : `Look at the order (${chosen()})`;
  tell("web_app_setup_main_button", { is_visible: chosen() > 0, is_active: true, text });
  tell("web_app_setup_back_button", { is_visible: isAtCounter() });
  tell("web_app_setup_closing_behavior", { need_confirmation: chosen() > 0 });
}

function goTo(place) {
  byId("shelf").hidden = place !== "shelf";
  byId("counter").hidden = place !== "counter";
  byId("order").replaceChildren(
    ...goods.flatMap(([, name, , price], index) => {
      // An empty list makes `flatMap` leave out what wasn't chosen.
      if (counts[index] === 0) return [];
      const line = document.createElement("li");
      const [what, sum] = [document.createElement("span"), document.createElement("span")];
      what.textContent = `${counts[index]} × ${name}`;
      sum.textContent = euros(counts[index] * price);
      line.append(what, sum);
      return [line];
    }),
  );
  byId("sum").textContent = euros(total());
  scrollTo(0, 0);
  // Comes last, because the text of the main button depends on which part was just hidden.
  showButtons();
}

function order() {
  // The counts follow the order of `goods`: two breads and a coffee become "order-2-0-1".
  const text = `order-${counts.join("-")}`;
  // Nothing is lost by closing any more, so the question is switched off before the messages that
  // can end the visit.
  tell("web_app_setup_closing_behavior", { need_confirmation: false });
  // Only a mini app from the keyboard may write to the bot. Others lead the user back to it.
  if (new URLSearchParams(location.search).has("keyboard")) {
    tell("web_app_data_send", { data: text });
    return;
  }
  tell("web_app_open_tg_link", { path_full: `/corner_bakery_bot?start=${text}` });
  tell("web_app_close");
}

const answers = {
  theme_changed: ({ theme_params }) => paint(theme_params),
  // One button does both steps: from the shelf it leads to the counter, and there it places the
  // order.
  main_button_pressed: () => (isAtCounter() ? order() : goTo("counter")),
  back_button_pressed: () => goTo("shelf"),
};

window.addEventListener("message", ({ source, data }) => {
  // Any window can post a message here, but only the one that frames the page is heard.
  if (source !== window.parent) return;
  const { eventType, eventData } = JSON.parse(data);
  // Events without an entry in `answers` are passed over.
  answers[eventType]?.(eventData);
});

for (const [index, [picture, name, words, price]] of goods.entries()) {
  const card = byId("good").content.cloneNode(true);
  const [less, more, count] = [".less", ".more", "output"].map((part) => card.querySelector(part));
  card.querySelector("img").src = `${picture}.jpg`;
  card.querySelector("h2").textContent = name;
  card.querySelector("p").textContent = words;
  card.querySelector("strong").textContent = euros(price);
  less.ariaLabel = `One ${name} less`;
  more.ariaLabel = `One ${name} more`;
  // Changes the count of this card's own place. It can't fall below zero, because `less` is
  // disabled there.
  const change = (by) => {
    counts[index] += by;
    count.textContent = counts[index];
    less.disabled = counts[index] === 0;
    tell("web_app_trigger_haptic_feedback", { type: "selection_change" });
    showButtons();
  };
  // `change` sets this later on, but it hasn't run yet and the count starts at zero.
  less.disabled = true;
  less.addEventListener("click", () => change(-1));
  more.addEventListener("click", () => change(1));
  byId("goods").append(card);
}
byId("website").addEventListener("click", () =>
  tell("web_app_open_link", { url: "https://example.org/bread" }),
);
byId("chat").addEventListener("click", () =>
  tell("web_app_open_tg_link", { path_full: "/corner_bakery_bot" }),
);
byId("leave").addEventListener("click", () => tell("web_app_close"));

// Painted before the messenger hears that the page is ready, so it doesn't show up in the wrong
// colours.
paint(JSON.parse(launch.get("tgWebAppThemeParams") ?? "{}"));
tell("web_app_ready");
tell("web_app_expand");
